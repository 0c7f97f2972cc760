global using Cindermoor.Interop;
global using Hollin;
global using Orrery.App;
global using Interop = Cindermoor.Interop;
using Xunit.Sdk;
using Xunit.v3;

// One engine runs in a process at a time.
[assembly: Parallelization(Mode = ParallelMode.None)]
