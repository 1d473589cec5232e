#pragma once

#include <memory>

#include "connection/IConnection.h"

namespace CreatureConnection {

// Makes a connection for a transport number; 0 stands for shared memory, any unknown number for TCP.
std::unique_ptr<IConnection> CreateConnection(int transport);

} // namespace CreatureConnection
