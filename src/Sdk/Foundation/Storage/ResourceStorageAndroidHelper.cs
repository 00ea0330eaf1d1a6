/*
 * Carries enumeration values to the phone's Java classes and back, matching them by member name
 * and not by number. From Java, the name is parsed into T; towards Java, the static field of that
 * name is fetched and kept in a table that all calls share. A conversion that throws is logged,
 * and the caller gets the default or null.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;
using ORN.Bridge.Common;

namespace ORN.ResourceStorage;

/// <summary>Converts between enumerations and those of the phone's classes, whose members have the same names.</summary>
public static class ResourceStorageAndroidHelper
{
    private const string TAG = "ResourceStorage.AndroidHelper";

    private static readonly Dictionary<string, (JavaClass Class, Dictionary<string, JavaObject> Members)> classes = [];

    /// <returns>the default, too, for a member that <typeparamref name="T"/> lacks</returns>
    public static T EnumTypeFromJavaEnumObject<T>(JavaObject? enumObject, T defaultValue) where T : struct, Enum
    {
        if (enumObject == null)
        {
            ORNBridgeLog.Warn(TAG, $"EnumTypeFromJavaEnumObject {typeof(T).Name} is null");
            return defaultValue;
        }
        try
        {
            var name = enumObject.Call<string>("name");
            ORNBridgeLog.Debug(TAG, $"EnumTypeFromJavaEnumObject {name} to {typeof(T).Name}");
            return Enum.Parse<T>(name, ignoreCase: true);
        }
        catch (Exception e)
        {
            ORNBridgeLog.Error(TAG, $"EnumTypeFromJavaEnumObject {e}");
            return defaultValue;
        }
    }

    /// <returns>null when there is no such class or member</returns>
    public static JavaObject? AndroidEnumObjectFromEnumType<T>(string className, T value) where T : struct, Enum
    {
        try
        {
            if (!classes.TryGetValue(className, out var known))
                classes[className] = known = (new JavaClass(className), []);
            // Java heeds case in field names, so T must spell its members exactly as the Java
            // class does; the other direction ignores case. A value without a name turns into its
            // number, such as "7", which no Java field can be called.
            var name = value.ToString();
            // A lookup that throws stores no member, so the next call tries again.
            if (!known.Members.TryGetValue(name, out var member))
                known.Members[name] = member = known.Class.GetStatic<JavaObject>(name);
            return member;
        }
        catch (Exception e)
        {
            ORNBridgeLog.Error(TAG, $"AndroidEnumObjectFromEnumType {e}");
            return null;
        }
    }
}
