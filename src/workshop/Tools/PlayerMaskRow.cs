using Hollin.Screens;
using Orrery.Gameplay;

namespace Orrery.Workshop;

/// <summary>The players for whom a trigger runs, one bit each.</summary>
sealed class PlayerMaskRow : Part
{
    public PlayerMaskRow(MapData.Trigger trigger, Action changed)
    {
        (Arrangement, Align, Gap) = (Arrangement.Row, Place.Left, 14);
        for (int side = 0; side <= (int)Player.Player8; side++)
        {
            var bit = (PlayerMask)(1 << side);
            var choice = Choice.OfPlayer(side);
            choice.IsChosen = (trigger.playerMask & bit) != 0;
            choice.Pressed = () =>
            {
                trigger.playerMask ^= bit;
                choice.IsChosen = (trigger.playerMask & bit) != 0;
                changed();
            };
            Add(choice);
        }
    }
}
