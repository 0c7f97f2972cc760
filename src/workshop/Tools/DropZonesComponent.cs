using Hollin;
using Hollin.Screens;
using Orrery.UI;

namespace Orrery.Workshop;

/// <summary>Says where boxes with mana drop: a press on a cell adds a place, another one takes it away.</summary>
sealed class DropZonesComponent : MapTool
{
    const float newRange = 10f;

    bool startPlace;
    int3 last;

    public DropZonesComponent() : base(Texts.WorkshopDrops, "Parachute") => Add(new Label(Texts.WorkshopDropsHelp, Theme.Note) { Width = Length.Fill });

    public override void StartPlace(int3 cell) => (startPlace, last) = (true, cell);
    public override void Place(int3 cell) => last = cell;

    // Where it is let go, so that one can still think better of it.
    public override void EndPlace()
    {
        if (!startPlace)
            return;
        startPlace = false;
        if (map.GetDropZone(last) is { } there)
            map.RemoveDropZone(there);
        else
        {
            var drop = map.AddDropZone();
            (drop.position, drop.range) = (last, newRange);
            map.SetDirty();
        }
        screen.OnBuildingsChanged();
    }
}
