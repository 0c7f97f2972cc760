namespace Cindermoor.Interop;

/// <summary>Servers pass players' calls on without knowing them, but for these.</summary>
public static class BattleCallNumbers
{
    public const int SelectElixir = 5;
}
