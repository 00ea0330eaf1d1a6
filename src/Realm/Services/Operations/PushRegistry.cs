using System.Collections.Concurrent;
using System.Collections.Generic;
using System.Linq;

namespace Brimhold.Realm.Services;

/// <summary>Knows which devices want to hear from the game. Open to all threads.</summary>
public sealed class PushRegistry
{
    private const int NoDevice = 1001, NoState = 1002, Most = 1000;

    /// <summary>What each device has told of itself, by its token.</summary>
    public ConcurrentDictionary<string, IReadOnlyDictionary<string, string>> Devices { get; } = new();

    /// <summary>Messages that a player has opened, by their ids, with what he did.</summary>
    public ConcurrentDictionary<string, string> Opened { get; } = new();

    internal ServiceAnswer Register(ServiceRequest request)
    {
        if (request["d_regid"].Length == 0)
            return ServiceAnswer.Refusal(NoDevice, "There is no device");
        if (Devices.Count >= Most)
            Devices.Clear(); // they register again
        Devices[request["d_regid"]] = request.Fields.ToDictionary(field => field.Key, field => field.Value.ToString());
        return ServiceAnswer.Data(null);
    }

    internal ServiceAnswer Open(ServiceRequest request)
    {
        if (!request.Fields.Any(field => field.Key == "q_status"))
            return ServiceAnswer.Refusal(NoState, "There is no state");
        if (Opened.Count >= Most)
            Opened.Clear();
        Opened[request["qid"]] = request["q_status"];
        return ServiceAnswer.Data(null);
    }
}
