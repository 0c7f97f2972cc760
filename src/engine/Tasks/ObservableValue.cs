using R3;

namespace Hollin;

/// <summary>
/// A value that tells its subscribers of every assignment, also of the same value again. A new subscriber gets the
/// current one at once. A subscriber that throws is logged and stays subscribed. Main thread only.
/// </summary>
public sealed class ObservableValue<T>(T value) : ReactiveProperty<T>(value, equalityComparer: null)
{
    public ObservableValue()
        : this(default!) { }
}
