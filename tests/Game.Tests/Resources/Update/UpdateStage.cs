using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Engine.Tests.Assets;
using Brimhold.Game.Tests.Realm;
using Brimhold.Pack;
using Brimhold.Realm;
using Quarn.Modular.Update;
using Xunit;

namespace Brimhold.Game.Tests.Resources;

/// <summary>A packed client with a data folder, and a realm that offers it updates.</summary>
public sealed class UpdateStage : IDisposable
{
    private readonly string root = Directory.CreateTempSubdirectory("brimhold-update-").FullName;
    private readonly HeldPorts ports = new();

    /// <param name="files">The content that the client is packed with, by file name.</param>
    /// <param name="laterPack">A resource pack whose files may come while the game runs.</param>
    public UpdateStage(Dictionary<string, string> files, string laterPack = "")
    {
        Write(files);
        Content.Write("release.json", $$"""{ "configuration": { "resUrl": "https://files.example" }, "laterPacks": ["{{laterPack}}"] }""");
        Assert.Empty(Packer.Run(Content.Path, Packed, null, Published).Faults);
        Server = Brimhold.Realm.Realm.Start(new RealmOptions { DataFolder = $"{root}/realm", FilesFolder = Published, Port = ports.First });
        Client = NewClient();
    }

    public ContentFolder Content { get; } = new();
    public string Packed => $"{root}/packed";
    public string Published => $"{root}/published";
    public string Data => $"{root}/data";
    public Brimhold.Realm.Realm Server { get; private set; }
    public UpdateClient Client { get; private set; }

    public void Write(Dictionary<string, string> files)
    {
        foreach (var (file, text) in files)
            Content.Write(file, text);
    }

    public void Release(Dictionary<string, string> files)
    {
        Write(files);
        var (faults, version) = Packer.Release(Content.Path, Packed, AppContext.BaseDirectory, Published);
        Assert.Empty(faults);
        Assert.NotNull(version);
    }

    /// <summary>Changes what the realm tells the clients.</summary>
    public void Configure(Action<ApplicationConfig> change)
    {
        var path = $"{Published}/{Publisher.ConfigurationFile}";
        var config = ApplicationConfig.LoadConfigByPath(path)!;
        change(config);
        ApplicationConfig.SaveToFile(path, config);
    }

    /// <summary>As if the program ended and was started again.</summary>
    public UpdateClient Restart()
    {
        Client.Dispose();
        return Client = NewClient();
    }

    public void StopRealm() => Server.Dispose();

    public void StartRealm()
    {
        Server = Brimhold.Realm.Realm.Start(Server.Options);
        WebHosts.RealmCertificate = Server.Certificate;
    }

    /// <summary>Files of the update folder that are no content.</summary>
    public string[] Leftovers() => [.. Directory.EnumerateFiles($"{Data}/files/update", "*", SearchOption.AllDirectories).Where(f => Path.GetExtension(f) is ".zip" or ".down")];

    public void Dispose()
    {
        Client.Dispose();
        Server.Dispose();
        ports.Dispose();
        Content.Dispose();
        Directory.Delete(root, true);
    }

    private UpdateClient NewClient() => new(Packed, Data, Server.Port, Server.Certificate);
}
