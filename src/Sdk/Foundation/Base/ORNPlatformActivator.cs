/*
 * Picks one of several implementations by the platform that Init has set, and keeps it in a static
 * table under the interface type. Call Init first, then CreateInstance for each interface, then
 * GetInstance wherever it is needed. A factory in Interceptor goes before both the platform's rule
 * and the kept instance. Selector applies the same rule to delegates and keeps nothing.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace ORN.Base.Foundation.Platform;

public enum ORNPlatform
{
    /// <summary>
    /// The default value, and so what CurrentPlatform reads until Init is called.
    /// </summary>
    Unknown = 0,
    Editor = 1,
    Android = 2,
    IOS = 3,
    Windows = 4,
}

/// <summary>Makes an instance in place of the candidates, whose types it gets.</summary>
public delegate object? OnInstanceDelegate(Type returnType, Type? androidType, Type? iOSType, Type? windowsType, Type? editorType, Type? otherType);

/// <summary>
/// Chooses among one implementation per platform and hands the chosen one out afterwards.
/// What was chosen before <see cref="Init"/> is the "other" one, and stays.
/// </summary>
public static class ORNPlatformActivator
{
    private const string TAG = "PlatformActivator";

    /// <summary>
    /// The key is the type argument T, not the class of the instance, so GetInstance must be called
    /// with the same T as CreateInstance. A later choice for that T replaces the earlier one.
    /// </summary>
    private static readonly Dictionary<Type, object> instances = [];

    public static ORNPlatform CurrentPlatform { get; private set; }

    public static void Init(ORNPlatform platform)
    {
        EngineLog.Write($"[{TAG}] Init platform: {platform}");
        CurrentPlatform = platform;
    }

    /// <summary>Chooses and keeps the instance for <see cref="GetInstance"/>.</summary>
    public static T? CreateInstance<T>(T? androidType, T? iOSType, T? windowsType, T? editorType, T? otherType)
    {
        if (CurrentPlatform == ORNPlatform.Unknown)
            EngineLog.Error("[PlatformActivator] CreateInstance : CurrentPlatform is Unknown !");
        // The caller has already built every candidate it passes; the ones not chosen are just
        // dropped. Selector avoids that by running only the chosen delegate.
        var chosen = SelectInstance(androidType, iOSType, windowsType, editorType, otherType);
        // A null choice leaves an earlier entry in place: this call returns null while GetInstance
        // still hands out the old instance.
        if (chosen == null)
            EngineLog.Error("[PlatformActivator] SelectInstance is null !");
        else
            instances[typeof(T)] = chosen;
        return chosen;
    }

    /// <summary>Chooses and keeps nothing.</summary>
    public static T? SelectInstance<T>(T? androidType, T? iOSType, T? windowsType, T? editorType, T? otherType)
    {
        if (CurrentPlatform == ORNPlatform.Unknown)
            EngineLog.Error("[PlatformActivator] SelectInstance : CurrentPlatform is Unknown !");
        if (Interceptor.ContainsKey(typeof(T)))
        {
            EngineLog.Write($"[{TAG}] GetInstance : {typeof(T)}");
            // The factory sees the candidates' classes, not the objects, with null for a missing
            // one. Its result must be a T, or the cast throws.
            return (T?)Interceptor.Get(typeof(T))(typeof(T),
                androidType?.GetType(), iOSType?.GetType(), windowsType?.GetType(), editorType?.GetType(), otherType?.GetType());
        }
        EngineLog.Write("[PlatformActivator] GetInstance 1-3");
        // A missing candidate for a known platform comes back as null; otherType doesn't step in
        // for it.
        switch (CurrentPlatform)
        {
            case ORNPlatform.Editor: return editorType;
            case ORNPlatform.Android: return androidType;
            case ORNPlatform.IOS: return iOSType;
            case ORNPlatform.Windows: return windowsType;
            default:
                EngineLog.Error("[PlatformActivator] CurrentPlatform is Unknown !");
                return otherType;
        }
    }

    public static T? GetInstance<T>(T? defaultValue)
    {
        // Runs the factory at each call and passes no candidate types, so a factory must cope with
        // nulls and do its own keeping if one instance is wanted.
        if (Interceptor.ContainsKey(typeof(T)))
            return (T?)Interceptor.Get(typeof(T))(typeof(T), null, null, null, null, null);
        // The default is returned but not kept.
        return instances.TryGetValue(typeof(T), out var instance) ? (T)instance : defaultValue;
    }

    /// <summary>Factories that take the place of the platform's rule, by the interface that is asked for.</summary>
    public static class Interceptor
    {
        private static readonly Dictionary<Type, OnInstanceDelegate> factories = [];

        public static bool ContainsKey(Type type) => factories.ContainsKey(type);

        /// <summary>
        /// Throws for a type without a factory; callers check ContainsKey first.
        /// </summary>
        public static OnInstanceDelegate Get(Type type) => factories[type];
    }

    /// <summary>For values that are made anew at each call.</summary>
    public static class Selector
    {
        public delegate T? ActionDelegate<out T>();

        public static T? Invoke<T>(ActionDelegate<T>? android, ActionDelegate<T>? iOS, ActionDelegate<T>? windows, ActionDelegate<T>? editor, ActionDelegate<T>? other)
        {
            EngineLog.Write($"[{TAG}] Platform : {CurrentPlatform}");
            // Stays in force only for an unknown platform. On Windows with windows null the result
            // is default, such as 0 for an int, and other isn't run.
            var chosen = other;
            switch (CurrentPlatform)
            {
                case ORNPlatform.Editor: chosen = editor; break;
                case ORNPlatform.Android: chosen = android; break;
                case ORNPlatform.IOS: chosen = iOS; break;
                case ORNPlatform.Windows: chosen = windows; break;
                default: EngineLog.Error("[PlatformActivator] Invoke : CurrentPlatform is Unknown !"); break;
            }
            return chosen == null ? default : chosen();
        }
    }
}
