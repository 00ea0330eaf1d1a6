using System;
using System.Reflection;
using Quarn.Runtime.Collections;

namespace Quarn.Runtime.Util;

/// <summary>Looks up a type's fields and the attributes on them. For one thread at a time.</summary>
public static class AssemblyHelper
{
    private const BindingFlags Flag = BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic;

    private static readonly TBetterList<FieldInfo> lsFields = new(TBetterListDefine.Size32);

    /// <returns>A shared list that the next call overwrites.</returns>
    public static TBetterList<FieldInfo> GetFields(Type? type)
    {
        lsFields.Clear();
        if (type != null)
            lsFields.AddRange(type.GetFields(Flag));
        return lsFields;
    }

    /// <returns>The first attribute on the field whose type is exactly <typeparamref name="T"/>.</returns>
    public static T? GetCustomAttribute<T>(FieldInfo field)
        where T : Attribute
    {
        foreach (var attribute in field.GetCustomAttributes(typeof(T), false))
        {
            if (attribute.GetType() == typeof(T))
                return (T)attribute;
        }
        return null;
    }
}
