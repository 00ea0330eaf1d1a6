using System;

namespace Brimhold.Formats.Bundles;

/// <summary>A bundle doesn't hold what its format demands: it is cut off, changed or something else.</summary>
public sealed class DamagedBundleException(string message) : Exception(message);
