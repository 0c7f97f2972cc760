using System.Globalization;
using Cindermoor.Interop;
using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>A task of the pass that the battle has moved on.</summary>
sealed class ResultTaskComponent : Part
{
    static readonly Look done = new Look(static (p, area) => p.Shadow(area, 20, Theme.Mint.WithAlpha(0.5f), 24), 50).With(Theme.Tile);

    readonly Label text, points, count;
    readonly ProgressBar progress;
    readonly Icon check;

    public ResultTaskComponent()
    {
        (Width, Height, Padding, Gap, Arrangement) = (460, 140, new Edges(24, 18), 12, Arrangement.Column);
        Children =
        [
            new Row { Width = Length.Fill, Gap = 10, Children = [text = new Label("", Theme.Strong) { Width = Length.Fill, MaxLines = 1, SmallestScale = 0.8f }, new Icon("Waves", 26, Theme.Tide), points = new Label("", Theme.Value with { Size = 24, Color = Theme.Tide })] },
            new Space(),
            new Row { Width = Length.Fill, Gap = 16, Children = [progress = new ProgressBar { Width = Length.Fill }, count = new Label("", Theme.Value with { Size = 23 }), check = new Icon("Check", 30, Theme.Mint) { IsHiddenByDefault = true }] },
        ];
    }

    public void SetData(QuestTask task)
    {
        bool isDone = task.Completed || task.Quantity >= task.QuantityMax;
        Background = isDone ? done : Theme.Tile;
        text.Text = new TextRef(task.Key).With(task.QuantityMax);
        points.Text = task.QuestPoints.ToString(CultureInfo.InvariantCulture);
        (check.IsShown, count.IsShown) = (isDone, !isDone);
        count.Text = FormattableString.Invariant($"{task.Quantity} / {task.QuantityMax}");
        (progress.Value, progress.Color) = (BattleView.Share(task.Quantity, task.QuantityMax), isDone ? Theme.Mint : Theme.Tide);
    }
}
