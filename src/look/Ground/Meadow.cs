namespace Hollin.Look;

/// <summary>All that bends away from whoever walks through it, and rises again behind him.</summary>
sealed class Meadow(LookFrame frame) : IDisposable
{
    // Whoever is so near presses it down; a large one does so from further away.
    const float reach = 0.9f;

    // Of the way that is left, within a second.
    const float bending = 16f,
        rising = 2.5f;

    // In steps: whatever changes is drawn anew, with the ground around it.
    const float steps = 12f;

    readonly FigurePass blades = new(frame);
    readonly List<(float2 at, float2 lean)> tufts = [];
    readonly List<Figure> figures = [];
    int shownFog;

    public IReadOnlyList<Figure> all => figures;

    public void Grow(List<GroundPlan.Thing> places)
    {
        blades.RemoveAll();
        tufts.Clear();
        figures.Clear();
        shownFog = 0;
        foreach (var place in places)
        {
            figures.Add(blades.Add(place));
            tufts.Add((place.at, float2.zero));
        }
    }

    /// <param name="walkers">Whoever stands on the ground.</param>
    public void Advance(List<FigureBatch> walkers, FogOfWar fog, float seconds)
    {
        if (figures.Count == 0)
            return;
        if (fog.version != shownFog)
            Sink(fog);
        for (int i = 0; i < figures.Count; i++)
        {
            var (at, lean) = tufts[i];
            if (!frame.view.Sees(figures[i].position, reach))
                continue;
            var push = PushAt(at, walkers);
            if (push == float2.zero && lean == float2.zero)
                continue;
            lean = math.lerp(lean, push, math.saturate(seconds * (push.lengthSquared > lean.lengthSquared ? bending : rising)));
            if (push == float2.zero && lean.length < 0.5f / steps)
                lean = float2.zero;
            tufts[i] = (at, lean);
            figures[i].attack = MathF.Round(lean.length * steps) / steps;
            if (figures[i].attack > 0f)
                figures[i].aim = MathF.Round((math.atan2(lean.x, lean.y) - figures[i].yaw) * steps) / steps;
        }
        blades.Gather();
    }

    /// <inheritdoc cref="FigurePass.CoverGround"/>
    public void CoverGround(GroundPass ground) => blades.CoverGround(ground);

    /// <inheritdoc cref="FigurePass.LeaveOutKept"/>
    public void LeaveOutKept(ChangedPlaces changes) => blades.LeaveOutKept(changes);

    public void Draw(Texture well) => blades.DrawPicture(well);

    public void Dispose() => blades.Dispose();

    void Sink(FogOfWar fog)
    {
        shownFog = fog.version;
        foreach (var figure in figures)
        {
            figure.fog = fog.DepthAt(figure.position);
            // There the sea shows only what is large.
            figure.isHidden = figure.fog >= FogOfWar.deepest;
        }
    }

    static float2 PushAt(float2 at, List<FigureBatch> walkers)
    {
        var push = float2.zero;
        foreach (var batch in walkers)
        {
            if (batch.model.isScenery || batch.model.altitude > 0f)
                continue;
            foreach (var walker in batch.all)
            {
                var away = at - new float2(walker.position.x, walker.position.z);
                float wide = batch.model.radius * walker.scale + reach,
                    square = away.lengthSquared;
                if (square < wide * wide && !walker.isHidden)
                    push += away / math.max(0.1f, MathF.Sqrt(square)) * (1f - MathF.Sqrt(square) / wide);
            }
        }
        float strength = push.length;
        return strength > 1f ? push / strength : push;
    }
}
