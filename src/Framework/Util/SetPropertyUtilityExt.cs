using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Framework.Util;

/// <summary>For setters that have work to do only when a value really changes. Each tells whether it did.</summary>
public static class SetPropertyUtilityExt
{
    /// <summary>Compares the four channels exactly.</summary>
    public static bool SetColor(ref Color currentValue, Color newValue) => SetStruct(ref currentValue, newValue);

    public static bool SetStruct<T>(ref T currentValue, T newValue)
        where T : struct
    {
        if (EqualityComparer<T>.Default.Equals(currentValue, newValue))
            return false;
        currentValue = newValue;
        return true;
    }

    public static bool SetClass<T>(ref T? currentValue, T? newValue)
        where T : class
    {
        if (currentValue is null ? newValue is null : currentValue.Equals(newValue))
            return false;
        currentValue = newValue;
        return true;
    }
}
