namespace Cindermoor.Interop;

public enum SchemePreferences
{
    OnlyHttp = 0,
    PreferHttp = 1,
    OnlyHttps = 2,
    PreferHttps = 3,
}
