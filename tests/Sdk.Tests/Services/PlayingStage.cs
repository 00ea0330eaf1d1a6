using System;
using System.Collections.Generic;
using Brimhold.Realm;
using Brimhold.Realm.Services;
using Brimhold.Sdk.Tests.Account;
using ORN.Core.VO;
using ORN.Framework;

namespace Brimhold.Sdk.Tests.Services;

/// <summary>A player who has logged in and chosen a character.</summary>
internal sealed class PlayingStage : IDisposable, ORNGameDelegate
{
    private readonly AccountStage account = new();

    public PlayingStage()
    {
        UserId = account.Start();
        Kungfu.Configuration.GameDelegate = this;
    }

    public string UserId { get; }
    public Kungfu Kungfu => account.Kernel.Kungfu;
    public PublisherServices Services => account.Services;
    public RealmFaults Faults => account.Kernel.Realm.Faults;
    public string Folder => account.Kernel.Stage.DataFolder;

    public ORNGameCharacter? Character { get; set; } = new("Elira") { charName = "Elira" };
    public ORNGameServer? Server { get; set; } = new(1);

    public ORNGameCharacter? GetGameCharacter() => Character;
    public ORNGameServer? GetGameServer() => Server;

    /// <summary>Runs an operation to its answer, and some frames more, in which nothing may follow.</summary>
    public string Ask(Action<Action<string>> operation)
    {
        var answers = new List<string>();
        operation(answers.Add);
        Until(() => answers.Count > 0);
        return string.Join(" | ", answers);
    }

    /// <param name="frames">That follow, in which nothing may change it.</param>
    public void Until(Func<bool> condition, int frames = 10)
    {
        account.Kernel.Stage.Until(condition);
        account.Kernel.Stage.Frame(frames);
    }

    public void Dispose() => account.Dispose();
}
