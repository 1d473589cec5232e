/*
 * Sets up wxStyledTextCtrl views: a plain one with font, background, caret and selection, and a
 * GLSL one on top of it. The GLSL setup picks the C++ lexer, gives it two word lists, applies the
 * plain setup and then paints single styles from a table. Nothing is kept between calls, so a
 * change of theme is made by calling the same function again with other colours.
 */
#include "shader/GlslTheme.h"

#include <wx/stc/stc.h>

#include "app/ThemeColors.h"
#include "caos/CodeTheme.h"

namespace {

constexpr int fontSize = 10;
constexpr int tabWidth = 4;

constexpr char languageWords[] =
    "void bool int uint float double vec2 vec3 vec4 ivec2 ivec3 ivec4 uvec2 uvec3 uvec4 bvec2 bvec3 bvec4 "
    "mat2 mat3 mat4 mat2x2 mat3x3 mat4x4 sampler2D sampler3D samplerCube const uniform varying attribute in "
    "out inout flat layout if else for while do switch case default break continue return discard true false "
    "struct precision highp mediump lowp";
constexpr char functionWords[] =
    "abs sign floor ceil fract mod min max clamp mix step smoothstep sqrt inversesqrt pow exp log exp2 log2 "
    "sin cos tan asin acos atan radians degrees length distance dot cross normalize reflect refract texture "
    "textureLod texelFetch dFdx dFdy shade spriteUV sampleSprite shaderTime param texelSize worldPos "
    "gl_FragCoord gl_Position";

// All other styles have the colour of plain text.
struct StyleColour {
    int style;
    // A pointer to a member, so that the table is a constant and the colour is looked up in
    // whichever theme is passed.
    wxColour ThemeColors::*colour;
};
constexpr StyleColour styleColours[] = {
    {wxSTC_C_COMMENT, &ThemeColors::syntaxComment},     {wxSTC_C_COMMENTLINE, &ThemeColors::syntaxComment},
    {wxSTC_C_COMMENTDOC, &ThemeColors::syntaxComment},  {wxSTC_C_NUMBER, &ThemeColors::syntaxNumber},
    {wxSTC_C_WORD, &ThemeColors::syntaxKeyword},        {wxSTC_C_WORD2, &ThemeColors::syntaxCommand},
    {wxSTC_C_STRING, &ThemeColors::syntaxString},       {wxSTC_C_CHARACTER, &ThemeColors::syntaxString},
    {wxSTC_C_PREPROCESSOR, &ThemeColors::syntaxPrefix},
};

} // namespace

void ApplyMessageTheme(wxStyledTextCtrl& control, const ThemeColors& colours) {
    control.StyleSetFont(wxSTC_STYLE_DEFAULT, wxFont(wxFontInfo(fontSize).Family(wxFONTFAMILY_TELETYPE)));
    control.StyleSetForeground(wxSTC_STYLE_DEFAULT, colours.editorForeground);
    control.StyleSetBackground(wxSTC_STYLE_DEFAULT, colours.editorBackground);
    // Copies the default style to every other style, so it has to follow the three lines above,
    // and colours for single styles have to be set after it.
    control.StyleClearAll();
    control.SetCaretForeground(colours.editorCaret);
    control.SetSelBackground(true, colours.editorSelectionBg);
}

void ApplyGlslTheme(wxStyledTextCtrl& control, const ThemeColors& colours) {
    control.SetLexer(wxSTC_LEX_CPP);
    // Otherwise code for a macro that only the build defines stays without colours.
    control.SetProperty("lexer.cpp.track.preprocessor", "0");
    control.SetKeyWords(0, languageWords);
    // Words of list 0 get the style wxSTC_C_WORD and those of list 1 wxSTC_C_WORD2: "vec4" has the
    // colour of a keyword, "clamp" that of a command.
    control.SetKeyWords(1, functionWords);
    ApplyMessageTheme(control, colours);
    for (const auto& [style, colour] : styleColours)
        control.StyleSetForeground(style, colours.*colour);
    control.StyleSetForeground(wxSTC_STYLE_LINENUMBER, colours.editorLineNumberFg);
    control.StyleSetBackground(wxSTC_STYLE_LINENUMBER, colours.editorLineNumberBg);

    control.SetMarginType(0, wxSTC_MARGIN_NUMBER);
    FitLineNumberMargin(control);
    control.SetMarginWidth(1, 0);
    control.SetTabWidth(tabWidth);
    control.SetUseTabs(false);
}
