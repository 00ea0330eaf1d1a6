/*
 * Wraps numbers, lists and pairs of name and value in content values, so that code can build
 * records directly; Vector is itself made with Record and Real.
 */
using System;
using System.Collections.Generic;
using System.Numerics;
using Brimhold.Formats.Content;

namespace Brimhold.Pack;

/// <summary>Makes the values of records that no author writes.</summary>
internal static class ValueMaker
{
    public static ContentValue Vector(Vector3 v) => Record(("x", Real(v.X)), ("y", Real(v.Y)), ("z", Real(v.Z)));

    /// <summary>
    /// Fields keep the order of the arguments, and equal names aren't merged.
    /// </summary>
    public static RecordValue Record(params ReadOnlySpan<(string Name, ContentValue Value)> fields)
    {
        var all = new List<ContentField>(fields.Length);
        foreach (var (name, value) in fields)
            all.Add(new ContentField(name, value));
        return new RecordValue(null, all);
    }

    /// <summary>
    /// Copies the items, so a lazy sequence is run through here, once.
    /// </summary>
    public static ListValue List(IEnumerable<ContentValue> items) => new([.. items]);

    public static IntegerValue Whole(int number) => new(number);

    public static RealValue Real(float number) => new(number);
}
