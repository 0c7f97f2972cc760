namespace Orrery.Gameplay;

/// <summary>Makes revealed entities visible to players, even where they can't see the ground.</summary>
public sealed class ApplyRevealVisibilitySystem : SystemBase, IAdvanceTick
{
    Filter reveals;

    public override void OnConstruct() => reveals = Filter.Create("Filter-ApplyRevealVisibilitySystem").With<RevealObject>().Push();

    public void AdvanceTick(in float deltaTime)
    {
        foreach (var reveal in reveals)
        {
            var (owner, revealed) = (reveal.Read<Owner>().player, reveal.Read<RevealObject>().revealedEntity);
            if (owner.IsAlive() && revealed.IsAlive())
                revealed.Get<FogVisibility>().visibilityPlayerFlags[FogOfWarFeature.GetPlayerTeamId(in owner)] = true;
        }
    }
}
