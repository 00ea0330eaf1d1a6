using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using Brimhold.Formats.Rules;
using Newtonsoft.Json;
using Newtonsoft.Json.Converters;
using Newtonsoft.Json.Serialization;

namespace Brimhold.Rules;

/// <summary>How much a line of the log matters.</summary>
public enum LogLevel
{
    Fatal = 0,
    Error = 1,
    Warning = 2,
    Information = 3,
    Debug = 4,
}

/// <summary>
/// Decides fights: who walks where, whom a blow meets, who has won. It knows nothing of how that looks. What comes in as JSON may be
/// anything; what can't be done is logged and refused.
/// </summary>
public sealed class RuleEngine
{
    /// <summary>A machine that slept doesn't fight on in its sleep.</summary>
    private const long LongestGap = 2000;

    private static readonly JsonSerializerSettings format = new()
    {
        ContractResolver = new CamelCasePropertyNamesContractResolver(),
        Converters = { new StringEnumConverter() },
        NullValueHandling = NullValueHandling.Ignore,
    };

    private readonly Dictionary<long, Field> fields = [];
    private Rulebook? rules;
    private long? time;

    public Action<LogLevel, string>? Log { get; set; }

    /// <summary>Player, <see cref="MessageKind"/>, JSON.</summary>
    public Action<long, uint, string>? Message { get; set; }

    /// <summary>A <see cref="Result"/> as JSON.</summary>
    public Action<string>? Ended { get; set; }

    public int FieldCount => fields.Count;

    public string ConfigSignature => rules?.Signature ?? "none";

    /// <param name="folder">Has the files of <see cref="Rulebook"/>.</param>
    public bool Init(string folder)
    {
        Release();
        try
        {
            rules = new Rulebook(folder);
            return true;
        }
        catch (Exception e) when (e is IOException or InvalidDataException or UnauthorizedAccessException)
        {
            Log?.Invoke(LogLevel.Fatal, $"No rules: {e.Message}");
            return false;
        }
    }

    public void Release()
    {
        fields.Clear();
        (rules, time) = (null, null);
    }

    /// <param name="id">0 takes the next free one.</param>
    /// <param name="json">A <see cref="FieldSetup"/>.</param>
    /// <returns>The field's number, or 0.</returns>
    public long CreateField(long id, string json)
    {
        if (id == 0)
            id = fields.Count == 0 ? 1 : fields.Keys.Max() + 1;
        var made = Try<FieldSetup>("create a field", json, setup =>
        {
            if (rules is null)
                throw new ArgumentException("There are no rules yet");
            if (fields.ContainsKey(id))
                throw new ArgumentException($"Field {id} exists");
            if (setup is not { Width: > 0 and <= 100, Height: > 0 and <= 100 })
                throw new ArgumentException($"A field of {setup.Width} by {setup.Height} cells");
            fields[id] = new Field(id, setup, rules, (kind, content) => Tell(id, kind, content));
        });
        return made ? id : 0;
    }

    /// <param name="json">A <see cref="Placement"/>.</param>
    public bool PlaceHeroes(long field, ulong role, string json) => Try<Placement>("place heroes", json, placement => Find(field).Place(role, placement.Heroes ?? []));

    /// <param name="json">An <see cref="Order"/>.</param>
    public bool PushInput(long field, ulong role, string json) => Try<Order>("take an order", json, order => Find(field).Take(role, order));

    /// <summary>Ends the player's fights without a result.</summary>
    public void EndFieldsOf(ulong role)
    {
        foreach (var (id, field) in fields)
        {
            if (field.Players.Contains(role))
                fields.Remove(id); // doesn't disturb the walk
        }
    }

    /// <param name="milliseconds">On any clock; it may begin anew.</param>
    public void Update(long milliseconds)
    {
        time = Math.Clamp(time ?? milliseconds, milliseconds - LongestGap, milliseconds);
        // Kept up to date, since a message's receiver may call this, or end everything.
        while (milliseconds - time >= Field.StepLength)
        {
            time += Field.StepLength;
            foreach (var (id, field) in fields.ToArray())
            {
                // An earlier one's message may have ended this one.
                if (!fields.ContainsKey(id))
                    continue;
                field.Step();
                if (field.Result is { } result && fields.Remove(id))
                    Ended?.Invoke(JsonConvert.SerializeObject(result, format));
            }
        }
    }

    private void Tell(long field, MessageKind kind, object content)
    {
        if (!fields.TryGetValue(field, out var found))
            return;
        var text = JsonConvert.SerializeObject(content, format);
        foreach (var player in found.Players.ToArray())
            Message?.Invoke((long)player, (uint)kind, text);
    }

    private Field Find(long id) => fields.GetValueOrDefault(id) ?? throw new ArgumentException($"There is no field {id}");

    private bool Try<T>(string what, string json, Action<T> step) where T : class
    {
        try
        {
            step(JsonConvert.DeserializeObject<T>(json, format) ?? throw new ArgumentException("Nothing was said"));
            return true;
        }
        catch (Exception e) when (e is JsonException or ArgumentException)
        {
            Log?.Invoke(LogLevel.Warning, $"Can't {what}: {e.Message}");
            return false;
        }
    }
}
