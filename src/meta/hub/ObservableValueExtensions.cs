namespace Orrery.Meta;

static class ObservableValueExtensions
{
    /// <summary>Tells the subscribers that the held object has changed.</summary>
    public static void Republish<T>(this ObservableValue<T> value) => value.Value = value.Value;

    /// <summary>
    /// Publishes a loading kind while the work runs, and None afterwards. With None it publishes nothing, so that calls can be nested.
    /// </summary>
    public static async Task<TResult> During<TKind, TResult>(this ObservableValue<TKind> value, TKind kind, Func<Task<TResult>> work)
        where TKind : struct, Enum
    {
        bool isNone = EqualityComparer<TKind>.Default.Equals(kind, default);
        if (!isNone)
            value.Value = kind;
        try
        {
            return await work();
        }
        finally
        {
            if (!isNone)
                value.Value = default;
        }
    }

    /// <inheritdoc cref="During{TKind, TResult}"/>
    public static Task During<TKind>(this ObservableValue<TKind> value, TKind kind, Func<Task> work)
        where TKind : struct, Enum =>
        value.During(
            kind,
            async () =>
            {
                await work();
                return true;
            }
        );

    /// <summary>True while the work lasts, however it ends.</summary>
    public static async Task DuringTrue(this ObservableValue<bool> value, Func<Task> work)
    {
        value.Value = true;
        try
        {
            await work();
        }
        finally
        {
            value.Value = false;
        }
    }
}
