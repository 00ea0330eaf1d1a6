/*
 * Turns the stored text of a clip's or event's arguments into a VariableList and gives access to
 * it by index. Deserialize has to run first: it parses the JSON, takes a list from VariablePool
 * and converts each item's text by its kind. The getters pass on to that list and return their
 * defaults as long as there is none. Numbers are read in the invariant culture, so a text means
 * the same on every machine.
 */
using System;
using System.Globalization;
using Brimhold.Engine;

namespace Framework.AT.Runtime;

/// <summary>The arguments of a clip or event, stored as a text.</summary>
public class Variables
{
    public string? serializeData;

    /// <summary>
    /// Null until Deserialize has found items. It isn't stored, because it can be rebuilt from the
    /// text.
    /// </summary>
    [NotStored] public VariableList? variables;

    /// <summary>Reads the stored text. What isn't a value is left out, and the others move up.</summary>
    /// <returns>false without a text.</returns>
    /// <exception cref="FormatException">The text is no JSON.</exception>
    public bool Deserialize()
    {
        if (string.IsNullOrEmpty(serializeData))
            return false;
        if (JsonMap.FromJson<VaribaleSerizlizeData>(serializeData).items is not { } items)
        {
            // A text without items counts as read: it drops earlier values and returns true, so
            // true doesn't promise that there are any.
            variables = null;
            return true;
        }
        variables = VariableList.Malloc(items.Length);
        foreach (var item in items)
            Add(variables, item.type, item.value ?? "");
        return true;
    }

    public int GetVarCount() => variables?.GetVarCount() ?? 0;

    public EVariableType GetVarType(int index) => variables?.GetVarType(index) ?? EVariableType.eNone;

    public bool GetBool(int index, bool defVal) => variables?.GetBool(index, defVal) ?? defVal;

    public int GetInt(int index, int defVal) => variables?.GetInt(index, defVal) ?? defVal;

    public float GetFloat(int index, float defVal) => variables?.GetFloat(index, defVal) ?? defVal;

    /// <summary>
    /// Written without "??" because a string in the list may itself be null, and that null must not
    /// turn into the default.
    /// </summary>
    public string? GetString(int index, string? defValue) => variables is null ? defValue : variables.GetString(index, defValue);

    public ObjId GetObjId(int index) => variables?.GetObjId(index, ObjId.DEF) ?? ObjId.DEF;

    public Vector2 GetVec2(int index) => variables?.GetVec2(index) ?? default;

    public Vector3 GetVec3(int index) => variables?.GetVec3(index) ?? default;

    public Vector4 GetVec4(int index) => variables?.GetVec4(index) ?? default;

    private static void Add(VariableList list, EVariableType type, string text)
    {
        switch (type)
        {
            case EVariableType.eInt:
                // Text that is no int, or too large for one such as 3000000000, becomes 0 and
                // keeps its place, so later indexes don't shift.
                list.AddInt(int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ? number : 0);
                break;
            case EVariableType.eFloat:
                list.AddFloat(Number(text));
                break;
            case EVariableType.eString:
                list.AddString(text);
                break;
            case EVariableType.eBool:
                list.AddBool(bool.TryParse(text, out var flag) && flag);
                break;
            // Needs at least two parts and ignores more: "1|2|5" gives (1, 2). With only "1" no
            // case matches and nothing is added, so the next item gets this index. The larger
            // vectors work alike.
            case EVariableType.eVec2 when text.Split('|') is [var x, var y, ..]:
                list.AddVec2(new Vector2(Number(x), Number(y)));
                break;
            case EVariableType.eVec3 when text.Split('|') is [var x, var y, var z, ..]:
                list.AddVec3(new Vector3(Number(x), Number(y), Number(z)));
                break;
            case EVariableType.eVec4 when text.Split('|') is [var x, var y, var z, var w, ..]:
                list.AddVec4(new Vector4(Number(x), Number(y), Number(z), Number(w)));
                break;
            case EVariableType.eObjId:
                list.AddObjId(Id(text));
                break;
        }
    }

    /// <summary>
    /// The decimal sign is a point and group separators aren't accepted, so "1.5" is 1.5 but "1,5"
    /// gives 0.
    /// </summary>
    private static float Number(string text) =>
        float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var number) ? number : 0;

    /// <summary>A number alone, or the whole id as JSON.</summary>
    private static ObjId Id(string text)
    {
        // The plain number is tried first and gets user type 0. Only the JSON form can carry
        // another user type.
        if (int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out var id))
            return new ObjId(id, 0);
        try
        {
            return JsonMap.FromJson<ObjId>(text);
        }
        catch (FormatException)
        {
            // One unreadable id becomes the default and keeps its place, whereas broken JSON
            // around the items makes Deserialize throw.
            return ObjId.DEF;
        }
    }
}

/// <summary>The stored form of <see cref="Variables"/>.</summary>
public struct VaribaleSerizlizeData
{
    public Item[]? items;

    public struct Item
    {
        /// <summary>
        /// Decides how the text in value is read. A kind that Variables.Add doesn't know makes the
        /// item drop out.
        /// </summary>
        public EVariableType type;
        public string? value;
    }
}
