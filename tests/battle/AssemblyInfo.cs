using Xunit.Sdk;
using Xunit.v3;

// The framework has one current world for the process.
[assembly: Parallelization(Mode = ParallelMode.None)]
