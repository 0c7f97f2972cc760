using R3;

namespace Hollin;

/// <summary>
/// A value that notifies its subscribers of each assignment, even if it is the same value. New subscribers receive the current value immediately. If a
/// subscriber throws, the exception is logged and it stays subscribed. Main thread only.
/// </summary>
public sealed class ObservableValue<T>(T value) : ReactiveProperty<T>(value, equalityComparer: null)
{
    public ObservableValue()
        : this(default!) { }
}
