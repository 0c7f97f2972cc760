namespace Orrery.Views;

/// <summary>Shows one sprite after the other.</summary>
public sealed class SpriteAnimation : Scenescript
{
    public SpriteRenderer? spriteRenderer;
    public Sprite[] sprites = [];

    /// <summary>Seconds for all sprites together.</summary>
    public float rate = 0.5f;

    public bool loop = true;

    float timer;
    int prevIdx;

    protected override void OnStart()
    {
        (timer, prevIdx) = (0f, 0);
        Show(0);
    }

    protected override void OnLateUpdate(float delta)
    {
        timer += delta / rate;
        if (timer >= 1f)
            timer = loop ? 0f : 1f;
        int index = (int)(timer * (sprites.Length - 1));
        if (index == prevIdx)
            return;
        prevIdx = index;
        Show(index);
    }

    void Show(int index)
    {
        if (spriteRenderer != null && (uint)index < (uint)sprites.Length)
            spriteRenderer.sprite = sprites[index];
    }
}
