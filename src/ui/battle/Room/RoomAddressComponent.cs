using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>What friends on other machines need beside the room's code.</summary>
sealed class RoomAddressComponent : Part
{
    readonly Label command;
    string roomCode = "";

    public RoomAddressComponent()
    {
        Width = 470;
        Arrangement = Arrangement.Column;
        Gap = 12;
        Padding = 22;
        Align = Place.TopLeft;
        Background = Theme.Panel;
        Children =
        [
            new Label(Texts.RoomAddress, Theme.Note) { Width = Length.Fill },
            command = new Label("", Theme.Code with { Color = Theme.Amber }) { IsRich = false, Width = Length.Fill },
            new Button(Texts.RoomCopy, "ContentCopy") { Width = 190, Pressed = Copy },
        ];
    }

    public void SetData(string roomCode)
    {
        this.roomCode = roomCode.ToUpperInvariant();
        IsShown = Net.Settings.door?.address != null;
        if (Net.Settings.door?.address is { } address)
            command.Text = $"./play --server \"{address}\"";
    }

    void Copy()
    {
        Engine.current.host.clipboard = $"{command.Text}\n{roomCode}";
        PopupHintScreen.Show(Texts.RoomAddressCopied);
    }
}
