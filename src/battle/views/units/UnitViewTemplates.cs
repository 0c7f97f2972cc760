namespace Orrery.Views;

/// <summary>The objects that show units. One serves all figures, one all buildings: what differs is in their models.</summary>
public static class UnitViewTemplates
{
    // How long a destroyed unit's object is kept. No figure takes longer to leave the picture, and nobody waits for it.
    const float secondsToGo = 0.45f;

    public static void Register(Assets assets)
    {
        assets.Provide(
            "views/unit",
            static () =>
                new Tessform(
                    "unit",
                    static prop =>
                        Add(
                            prop,
                            static view =>
                                view.viewRenderer3D.items = [
                                    new() { unitState = UnitState.Idle, orientationSource = OrientationSource.MoveData },
                                    new()
                                    {
                                        unitState = UnitState.Move,
                                        orientationSource = OrientationSource.MoveData,
                                        walk = 1f,
                                    },
                                    new()
                                    {
                                        unitState = UnitState.Idle | UnitState.Attack,
                                        orientationSource = OrientationSource.AttackData,
                                        setCooldown = true,
                                    },
                                    new()
                                    {
                                        unitState = UnitState.Move | UnitState.Attack,
                                        orientationSource = OrientationSource.MoveData,
                                        walk = 1f,
                                        setCooldown = true,
                                    },
                                ]
                        )
                )
        );
        assets.Provide(
            "views/building",
            static () =>
                new Tessform(
                    "building",
                    static prop =>
                        Add(
                            prop,
                            static view =>
                            {
                                view.buildingProgress.stages = ["build"];
                                view.buildingDamage.stages = ["", "smoke", "smoke", "blaze", "blaze"];
                            }
                        )
                )
        );
    }

    static void Add(Sceneprop prop, Action<UnitView> setUp) =>
        prop.Add<UnitView>(view =>
        {
            view.defaultParameters = new DefaultParameters
            {
                useDespawnTime = true,
                despawnTime = secondsToGo,
                useCache = true,
            };
            view.interpolationParameters = new InterpolatedTransform.Settings { enabled = true };
            view.overlayTransform = new Sceneprop("Overlay", prop);
            view.bulletPoint = new Sceneprop("Bullet point", prop);
            setUp(view);
        });
}
