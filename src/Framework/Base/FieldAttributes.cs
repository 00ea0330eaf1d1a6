using System;

/// <summary>For editors of content: shows the field and doesn't let it be changed.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class ReadOnlyAttribute : Attribute;

namespace Quarn.Base
{
    /// <summary>For editors of content: the field holds any number of an enumeration's members, as bits.</summary>
    [AttributeUsage(AttributeTargets.Field)]
    public sealed class BitMaskAttribute(Type propType) : Attribute
    {
        public readonly Type propType = propType;
    }
}
