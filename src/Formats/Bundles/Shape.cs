namespace Brimhold.Formats.Bundles;

/// <summary>
/// A class and the names of the fields that follow it. Records that state the same fields share one shape, so a reader
/// matches names to its classes once for each shape and then reads values only.
/// </summary>
/// <param name="Class">Empty when the place that the record is read into decides.</param>
public sealed record Shape(string Class, string[] Fields);
