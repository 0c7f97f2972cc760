using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>The room's code on a cloth that everybody can see.</summary>
sealed class RoomFlagComponent : Part
{
    readonly Label textRoomCode;
    string roomCode = "";

    public RoomFlagComponent()
    {
        Width = 520;
        Height = 640;
        Background = new Look(PaintFlag);
        Transition = new Transition(0.4f, Ease.OutBack) { Shift = new float2(0, -200) };
        Children =
        [
            new Column
            {
                Anchor = Place.Top,
                Offset = new float2(0, 92),
                Align = Place.Top,
                Gap = 22,
                Children =
                [
                    new Label(Texts.RoomTitle, Theme.Heading with { Color = Color.Hex("CFE8FF") }),
                    textRoomCode = new Label("", Theme.Display with { Size = 92 })
                    {
                        IsRich = false,
                        MaxLines = 1,
                        MaxWidth = 350,
                        SmallestScale = 0.5f,
                    },
                    new Button(Texts.RoomCopy, "ContentCopy") { Width = 230, Pressed = CopyRoomCode },
                ],
            },
        ];
    }

    public void SetData(string roomCode) => textRoomCode.Text = this.roomCode = roomCode.ToUpperInvariant();

    public void CopyRoomCode()
    {
        Engine.current.host.clipboard = roomCode;
        PopupHintScreen.Show(Texts.RoomCopied);
    }

    static void PaintFlag(IPainter p, Rect area)
    {
        var cloth = new VectorPath()
            .MoveTo(50, 44)
            .LineTo(470, 44)
            .CurveTo(462, 200, 478, 330, 468, 500)
            .LineTo(260, 425)
            .LineTo(52, 500)
            .CurveTo(44, 330, 58, 220, 50, 44)
            .Close();
        p.Shadow(new Rect(60, 70, 400, 430), 20, Theme.Shade.WithAlpha(0.6f), 36);
        p.Outline(cloth, Theme.Ink, 9);
        p.Fill(
            cloth,
            Brush.Linear(new float2(50, 0), new float2(470, 0), Color.Hex("2A78D8"), Theme.Side[1], Color.Hex("1F63BC"), Theme.Side[1], Color.Hex("1D5AA8"))
        );
        p.Save();
        p.Clip(cloth);
        var foot = new Rect(0, 330, 520, 250);
        p.Fill(foot, Brush.Down(foot, Color.Hex("0F2F5C").WithAlpha(0), Color.Hex("0F2F5C").WithAlpha(0.7f)));
        p.Outline(cloth, Color.Hex("EFE1C6"), 22);
        p.Restore();
        PaintPole(p);
    }

    static void PaintPole(IPainter p)
    {
        var pole = new Rect(8, 24, 504, 28);
        p.Fill(pole.Inflate(4), Theme.Ink, 18);
        p.Fill(pole, Brush.Down(pole, Color.Hex("A87C5E"), Color.Hex("5A4038")), 14);
        foreach (float x in (float[])[90, 420])
            p.Fill(new Rect(x, 0, 9, 34), Color.Hex("C7A873"), 3);
    }
}
