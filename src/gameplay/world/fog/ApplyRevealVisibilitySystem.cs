namespace Orrery.Gameplay;

/// <summary>Shows players the entities that were revealed to them, even where they see no ground.</summary>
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
