using System.Runtime.CompilerServices;

namespace Hollin.Screens;

/// <summary>Something painted on a rectangle: a panel, a frame, a glow.</summary>
/// <param name="Paint">Receives the painter and the rectangle.</param>
/// <param name="Outset">How far it extends beyond the rectangle.</param>
public sealed record Look(Action<IPainter, Rect> Paint, float Outset = 0)
{
    // Compared by reference: two looks with the same method of the same object would be equal, even if the object has changed in between.
    public bool Equals(Look? other) => ReferenceEquals(this, other);

    public override int GetHashCode() => RuntimeHelpers.GetHashCode(this);

    public static implicit operator Look(Color color) => new((p, area) => p.Fill(area, color));

    /// <summary>Paints the other look over this one.</summary>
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
