/*
 * Wraps a Newtonsoft JObject so that members can be read and written by key or by dotted path.
 * BaseJObject holds the wrapped object and does the work on it; the two kinds differ in what
 * becomes of a failed parse or read. A path read goes from GetFiled to GetJsonFiled, which throws,
 * and the safe kind catches that. A path write goes in both kinds from SetFiled through
 * TrySetFiled to SetJsonFiled. Writes change the wrapped object itself, so whoever else holds it
 * sees them.
 */
using System;
using System.Collections.Generic;
using Newtonsoft.Json.Linq;
using ORN.Foundation.Log;

namespace ORN.Base.Foundation.ORNObject;

/// <summary>
/// A JSON object. The safe kind logs what can't be read and gives the default; the unsafe kind lets the failure reach its caller.
/// A path (<c>keyList</c>) is a row of member names joined by ".", a key is one name taken whole.
/// </summary>
public interface ORNJObject
{
    JObject? JObject { get; }
    ORNJToken this[string name] { get; }
    T? GetFiled<T>(string? keyList, T? defaultValue);

    /// <param name="force">makes the objects on the way that are missing</param>
    void SetFiled(string? keyList, JToken? value, bool force);
    T? GetValue<T>(string key, T? defaultValue);

    /// <summary>Missing members count as null, too.</summary>
    bool IsNull(string key);
    IEnumerable<JProperty> Properties();
    string ToString();

    /// <summary>One line without any blank, not even those inside texts. For what is sent or stored take the compact text of the extension.</summary>
    string ToSimpleString();

    /// <summary>Adds the member at the end, in place of one of that name.</summary>
    void Add(string propertyName, JToken? value);
}

/// <summary>
/// The wrapped object may be null, as the safe kind also takes a null JObject. Reads then act as if
/// the member were missing, while Add throws a NullReferenceException.
/// </summary>
public abstract class BaseJObject(JObject? jObject)
{
    private const string TAG = "BaseJObject";

    public virtual JObject? JObject { get; } = jObject;

    public override string ToString() => JObject?.ToString() ?? "";

    public virtual bool IsNull(string key) => JObject?[key] is null or { Type: JTokenType.Null };

    public virtual void Add(string propertyName, JToken? value)
    {
        // JObject.Add throws on a name that is taken, so the old member has to go first. With
        // {"a":1,"b":2}, Add("a", 3) gives {"b":2,"a":3}, whereas SetFiled would leave "a" in its
        // place.
        if (JObject!.Remove(propertyName))
            FoundationLog.Debug(TAG, $"Replace key :{propertyName} , from json object.");
        JObject.Add(propertyName, value);
    }

    public virtual IEnumerable<JProperty> Properties() => JObject?.Properties() ?? [];

    /// <summary>
    /// Line breaks inside texts survive, because JSON text holds them escaped as a backslash and a
    /// letter; only those of the indentation go.
    /// </summary>
    public virtual string ToSimpleString() => ToString().Replace("\n", "").Replace("\r", "").Replace(" ", "");

    /// <summary>For texts and 32-bit numbers.</summary>
    public void AddArray<T>(string propertyName, T[] list)
    {
        if (typeof(T) != typeof(string) && typeof(T) != typeof(int))
        {
            FoundationLog.Error(TAG, "T must be string or int.");
            return;
        }
        Add(propertyName, JArray.FromObject(list));
    }

    /// <summary>
    /// With {"a":{"b":5}}, "a.b" gives 5 and "a.x" the default, but "a.b.c" throws a
    /// FormatException, since 5 can't hold members. A value that can't be converted to T throws as
    /// well. A name that itself contains a dot can't be reached this way; GetValue takes it whole.
    /// </summary>
    public T? GetJsonFiled<T>(string? keyList, T? defaultValue)
    {
        if (string.IsNullOrEmpty(keyList) || JObject == null)
            return defaultValue;
        JToken? token = JObject;
        foreach (var key in keyList.Split('.'))
        {
            if (token is not JObject current)
                throw new FormatException($"What holds {key} is no JSON object");
            token = current[key];
            if (token is null or { Type: JTokenType.Null })
                return defaultValue;
        }
        return token.ToObject<T>();
    }

    protected void SetJsonFiled(string? keyList, JToken? value, bool force)
    {
        if (string.IsNullOrEmpty(keyList))
            return;
        var keys = keyList.Split('.');
        var current = JObject!;
        // Walks all keys but the last. For "a.b.c" on an empty object, force makes a and b before
        // c is set; a path of one key skips the loop.
        foreach (var key in keys.AsSpan(..^1))
        {
            switch (current[key])
            {
                case JObject next:
                    current = next;
                    break;
                // Only a missing or null member is made anew. A number, text or array on the way
                // ends in the default case even with force, so it isn't overwritten. Below a new
                // object everything is missing, so a failure can't leave a half-made path behind.
                case null or { Type: JTokenType.Null } when force:
                    FoundationLog.Debug(TAG, $"SetJsonFiled key:{key} is null, create it.");
                    var made = new JObject();
                    current[key] = made;
                    current = made;
                    break;
                default:
                    FoundationLog.Error(TAG, $"SetJsonFiled failed, key:{key} is null");
                    return;
            }
        }
        current[keys[^1]] = value;
    }

    /// <summary>
    /// Both kinds write through here, so a failed write is logged and not thrown in the unsafe
    /// kind, too.
    /// </summary>
    private protected void TrySetFiled(string tag, string? keyList, JToken? value, bool force)
    {
        try
        {
            SetJsonFiled(keyList, value, force);
        }
        catch (Exception e)
        {
            FoundationLog.Error(tag, "SetFiled failed : " + keyList, e);
        }
    }
}

/// <inheritdoc/>
public class ORNJObjectSafe : BaseJObject, ORNJObject
{
    private const string TAG = "ORNJObjectSafe";

    public ORNJObjectSafe() : base(new JObject())
    {
    }

    /// <summary>Takes what the text says, or an empty object.</summary>
    public ORNJObjectSafe(string? rawStr) : base(Read(rawStr))
    {
    }

    private ORNJObjectSafe(JObject? jObject) : base(jObject)
    {
    }

    /// <summary>
    /// A missing member gives a wrapper around nothing, not null, so a chained ToObject still
    /// returns its default.
    /// </summary>
    public ORNJToken this[string name] => new ORNJTokenSafe(JObject?[name]);

    public static ORNJObjectSafe Parse(string? rawStr) => new(rawStr);

    /// <summary>Wraps that same object.</summary>
    public static ORNJObjectSafe Parse(JObject? jObject) => new(jObject);

    public T? GetFiled<T>(string? keyList, T? defaultValue)
    {
        try
        {
            return GetJsonFiled(keyList, defaultValue);
        }
        catch (Exception e)
        {
            FoundationLog.Error(TAG, "GetFiled failed : " + keyList, e);
            return defaultValue;
        }
    }

    public void SetFiled(string? keyList, JToken? value, bool force) => TrySetFiled(TAG, keyList, value, force);

    public T? GetValue<T>(string key, T? defaultValue)
    {
        try
        {
            // IsNull is also true when there is no JObject, which is why the lookup after it can't
            // meet null.
            return IsNull(key) ? defaultValue : JObject![key]!.ToObject<T>();
        }
        catch (Exception e)
        {
            FoundationLog.Warn(TAG, "GetValueSafe Exception : " + e.Message, e);
            return defaultValue;
        }
    }

    /// <summary>
    /// Gives an empty object instead of null on failure, so that later writes have something to go
    /// into.
    /// </summary>
    private static JObject Read(string? rawStr)
    {
        if (string.IsNullOrEmpty(rawStr))
        {
            FoundationLog.Error(TAG, "ORNJObjectSafe : rawStr is IsNullOrEmpty");
            return [];
        }
        try
        {
            return JsonText.ParseObject(rawStr);
        }
        catch (Exception e)
        {
            FoundationLog.Error(TAG, "ORNJObjectSaf analysis json failed : " + LogMask.Body(rawStr), e);
            return [];
        }
    }
}

/// <inheritdoc/>
public class ORNJObjectUnsafe : BaseJObject, ORNJObject
{
    private const string TAG = "ORNJObjectUnsafe";

    public ORNJObjectUnsafe() : base(new JObject())
    {
    }

    public ORNJObjectUnsafe(string rawStr) : base(JsonText.ParseObject(rawStr))
    {
    }

    /// <summary>
    /// A missing member passes here without an exception; it is ToObject on the returned token that
    /// throws.
    /// </summary>
    public ORNJToken this[string name] => new ORNJTokenUnsafe(JObject?[name]);

    public static ORNJObjectUnsafe Parse(string rawStr) => new(rawStr);

    /// <summary>
    /// The default stands in only for what is missing or null. A text such as "x" read as int
    /// throws.
    /// </summary>
    public T? GetFiled<T>(string? keyList, T? defaultValue) => GetJsonFiled(keyList, defaultValue);

    public void SetFiled(string? keyList, JToken? value, bool force) => TrySetFiled(TAG, keyList, value, force);

    public T? GetValue<T>(string key, T? defaultValue) => IsNull(key) ? defaultValue : JObject![key]!.ToObject<T>();
}
