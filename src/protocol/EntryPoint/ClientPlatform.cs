namespace Cindermoor.Interop.EntryPoint;

public enum ClientPlatform
{
    Ios = 0,
    Android = 1,
    Standalone = 2,
}
