using Xunit.Sdk;
using Xunit.v3;

// The framework's log, singletons and pools belong to the whole process.
[assembly: Parallelization(Mode = ParallelMode.None)]
