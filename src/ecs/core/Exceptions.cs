namespace Loam.ECS;

/// <summary>The call would allocate managed memory where this is forbidden.</summary>
public sealed class AllocationException() : Exception("Allocation not allowed!");

/// <summary>The call is only allowed outside of a tick.</summary>
public sealed class InStateException()
    : Exception($"[Loam.ECS] Could not perform action because current step is in state ({Worlds.currentWorld?.currentStep}).")
{
    public static void ThrowWorldStateCheck() => throw new InStateException();
}

/// <summary>The call is only allowed inside a tick.</summary>
public sealed class OutOfStateException(string description = "")
    : Exception(
        $"[Loam.ECS] Could not perform action because current step is out of state ({Worlds.currentWorld?.currentStep}). This could cause out of sync state. {description}"
    )
{
    public static void ThrowWorldStateCheck() => throw new OutOfStateException();
}

public sealed class SystemGroupRegistryException()
    : Exception("SystemGroup was not registered in world. Be sure you use constructor with parameters (new SystemGroup(name)).");
