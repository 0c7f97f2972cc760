namespace Orrery.Gameplay;

public static class FogOfWarUtils
{
    /// <summary>Lets a player see an entity and the area around it for some seconds.</summary>
    public static void RevealTemporarily(Entity revealedEntity, Entity detectorOwnerEntity, float range, float time, bool isHealer)
    {
        if (isHealer)
            return;
        var reveal = Worlds.current.AddEntity("FowReveal");
        reveal.SetPosition(revealedEntity.GetPosition());
        UnitUtils.SetOwner(in reveal, in detectorOwnerEntity, sendEvent: false);
        // An entity that is about to be removed can't be the parent, since its children would be removed with it.
        if (!revealedEntity.Has<Destroy>() && revealedEntity.Has<IsActive>())
            reveal.SetParent(in revealedEntity, worldPositionStays: true);
        reveal.Set(new IsActive());
        reveal.Set(new IsFogOfWarObject());
        reveal.Set(new RevealObject { revealedEntity = revealedEntity });
        reveal.Set(new FogOfWarRangeRuntime { value = range });
        EntityUtils.SetLifetime(in reveal, time);
    }

    /// <summary>Entities without fog data are always visible.</summary>
    public static bool IsVisibleThroughFog(in Entity entity, int forTeamId) =>
        !entity.Has<FogVisibility>() || entity.Read<FogVisibility>().visibilityPlayerFlags[forTeamId];
}
