namespace Cindermoor.Interop.Identity;

public enum Platform
{
    Unknown = 0,
    Android = 1,
    Ios = 2,
    WebGl = 3,
    PC = 4,
    MacOs = 5,
    Linux = 6,
}
