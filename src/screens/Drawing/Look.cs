using System.Runtime.CompilerServices;

namespace Hollin.Screens;

/// <summary>Something painted over a rectangle: a panel, a frame, a glow.</summary>
/// <param name="Paint">Gets the painter and the rectangle.</param>
/// <param name="Outset">How far it reaches over the rectangle's edges.</param>
public sealed record Look(Action<IPainter, Rect> Paint, float Outset = 0)
{
    // Two looks that paint with the same method of the same object would count as equal, though that object has changed.
    public bool Equals(Look? other) => ReferenceEquals(this, other);

    public override int GetHashCode() => RuntimeHelpers.GetHashCode(this);

    public static implicit operator Look(Color color) => new((p, area) => p.Fill(area, color));

    /// <summary>This one first, the other one over it.</summary>
    public Look With(Look over) =>
        new(
            (p, area) =>
            {
                Paint(p, area);
                over.Paint(p, area);
            },
            math.max(Outset, over.Outset)
        );
}
