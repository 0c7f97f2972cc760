namespace Cindermoor.Interop;

/// <summary>The numbers of those calls in a battle that servers read. They relay all other calls without knowing them.</summary>
public static class BattleCallNumbers
{
    public const int SelectElixir = 5;
}
