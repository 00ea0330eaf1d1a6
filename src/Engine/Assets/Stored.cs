using System;

namespace Brimhold.Engine;

/// <summary>Marks a private field that is stored with its component or data asset. Public fields are stored without it.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class StoredAttribute : Attribute;

/// <summary>Excludes a public field from storage.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class NotStoredAttribute : Attribute;

/// <summary>Marks a text that names an asset. The packing tool tells authors when there is none of that name.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class NamesAssetAttribute : Attribute;

/// <summary>The same for a text that names the event of a sound bank.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class NamesSoundAttribute : Attribute;

/// <summary>
/// Lets a class keep its data in another shape than the stored one, as dictionaries do with lists of keys and values.
/// Works on components, data assets and on records inside them.
/// </summary>
public interface IStoredHooks
{
    /// <summary>Runs before the fields are read, for saving and for copying alike.</summary>
    void BeforeSave();

    /// <summary>Runs once the fields are filled and references are set, before <c>Awake</c>.</summary>
    void AfterLoad();
}

/// <summary>Calls the hooks of whatever has them. A failure ends only that call.</summary>
internal static class StoredHooks
{
    public static void BeforeSave(object target)
    {
        if (target is not IStoredHooks hooks)
            return;
        try
        {
            hooks.BeforeSave();
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, $"{target.GetType().Name}.{nameof(BeforeSave)}");
        }
    }

    public static void AfterLoad(object? target)
    {
        if (target is not IStoredHooks hooks)
            return;
        try
        {
            hooks.AfterLoad();
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, $"{target.GetType().Name}.{nameof(AfterLoad)}");
        }
    }
}
