namespace Orrery.Gameplay;

/// <summary>Places one of several objects. Neighbouring cells often get the same one.</summary>
public sealed class RandomScenepropTile : MapTile
{
    public Tessform[] tessforms = [];

    /// <summary>Only places objects on every other cell, like the white squares of a chessboard.</summary>
    public bool checkmate;

    /// <summary>How quickly the choice changes from cell to cell.</summary>
    public float perlinScale = 0.5f;

    public override void GetTileData(int3 position, Tilemap tilemap, ref TileData data)
    {
        base.GetTileData(position, tilemap, ref data);
        if (tessforms.Length == 0)
            return;
        data.sprite = null;
        int index = math.clamp((int)MathF.Floor(GetPerlinValue(position, perlinScale, 200000f) * tessforms.Length), 0, tessforms.Length - 1);
        if (!checkmate || (position.x + position.y) % 2 != 0)
            data.tessform = tessforms[index];
    }
}
