using Xunit;

// The framework's log, singletons and pools belong to the whole process.
[assembly: CollectionBehavior(DisableTestParallelization = true)]
