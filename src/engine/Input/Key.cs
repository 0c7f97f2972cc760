namespace Hollin;

/// <summary>Keys by their place on a US keyboard; typed text comes through <see cref="InputState.typedText"/>.</summary>
public enum Key
{
    None, Escape, Enter, Tab, Backspace, Delete, Insert, Space, Left, Right, Up, Down, Home, End, PageUp, PageDown,
    F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
    A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    Digit0, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9,
    LeftShift, RightShift, LeftControl, RightControl, LeftAlt, RightAlt, LeftSuper, RightSuper,
    Backquote, Minus, Equals, LeftBracket, RightBracket, Backslash, Semicolon, Quote, Comma, Period, Slash,
    GamepadUp, GamepadDown, GamepadLeft, GamepadRight, GamepadConfirm, GamepadCancel, GamepadOption, GamepadMenu, GamepadPrevious, GamepadNext,
}
