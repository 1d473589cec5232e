/*
 * Turns two macros of the build into constants that other code can link to.
 */
#include "app/ProductInfo.h"

namespace ProductInfo {

const char supportAddress[] = SUPPORT_ADDRESS;
const char downloadPage[] = DOWNLOAD_PAGE;

} // namespace ProductInfo
