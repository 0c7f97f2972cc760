using Hollin.Look;
using Loam.ECS;
using Orrery.Gameplay.Common.Views;
using Orrery.Gameplay.Features.Input;

namespace Orrery.Gameplay.Features.Gameplay.Core.Units.Views;

/// <summary>A unit or building in the battle's picture.</summary>
public sealed class UnitView : ScenescriptView
{
    Figure? figure;

    protected override void OnInitialize()
    {
        string model = entity.TryReadStatic(out UnitIcon icon) ? icon.icon : "fiddler";
        figure = BattleStage.instance.picture.Add($"{(entity.Has<IsBuilding>() ? "buildings" : "fighters")}/{model}");
        figure.isHidden = false;
        transform.rotation = entity.GetRotation();
    }

    public override void ApplyState(float deltaTime, bool immediately)
    {
        transform.position = entity.GetPosition();
        transform.rotation = UnitUtils.GetViewRotation(entity, transform.rotation);
        var owner = UnitUtils.GetOwner(entity);
        figure!.side = owner.IsEmpty() ? 0 : (int)owner.Read<PlayerData>().player;
        figure.walk = entity.Has<UnitIsMoving>() ? 1f : 0f;
    }

    protected override void OnUpdate(float deltaTime)
    {
        figure!.position = prop.position;
        var forward = prop.forward;
        figure.Face(new float2(forward.x, forward.z));
        figure.isSelected = UnitGroupSelectorView.TryGetColor(entity, out var color);
        if (figure.isSelected)
            BattleStage.instance.picture.sprites.Flat(SpriteShape.Ring, prop.position, new float2(figure.model.radius * 3f), color, 0.8f, 0.6f);
    }

    protected override void OnDeInitialize()
    {
        figure?.Remove();
        figure = null;
    }
}
