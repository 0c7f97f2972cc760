namespace Loam.ECS;

public sealed class ViewRegistryNotFoundException(ViewId id)
    : Exception($"[Views] View with id {id} not found in registry. Have you called RegisterViewSource()?");

public sealed class ViewSourceIsNullException() : Exception("Tessform you want to use is null.");
