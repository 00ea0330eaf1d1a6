using System;
using System.IO;
using System.Net.Http;
using System.Text.Json.Nodes;
using System.Threading.Tasks;
using Brimhold.Realm;
using Brimhold.Realm.Services;
using Xunit;

namespace Brimhold.Game.Tests.Realm;

/// <summary>In which language the realm writes to players of whom it knows nothing yet.</summary>
public sealed class RealmLanguageTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("brimhold-languages-").FullName;
    private readonly HttpClient client = new(new HttpClientHandler { ServerCertificateCustomValidationCallback = (_, _, _, _) => true });

    public void Dispose()
    {
        client.Dispose();
        Directory.Delete(folder, true);
    }

    [Theory]
    [InlineData("th", SampleGame.Id, "สะพาน")]
    [InlineData("cn", SampleGame.Id, "桥")]
    [InlineData(null, SampleGame.Id, "The bridge")] // open to others, of whom only the edition is known
    [InlineData(null, SampleGame.ChineseId, "桥")]
    public async Task TheGameOrTheEditionTellsIt(string? language, string edition, string begins)
    {
        using var realm = Brimhold.Realm.Realm.Start(new RealmOptions
        {
            DataFolder = $"{folder}/realm",
            FilesFolder = $"{folder}/files",
            Language = language is null ? null : () => language,
        });
        var answer = await client.GetStringAsync($"https://127.0.0.1:{realm.Port}/appconf/{edition}/{ApplicationConfiguration.Name}", TestContext.Current.CancellationToken);
        Assert.StartsWith(begins, (string)JsonNode.Parse(answer)!["Messages"]!["content"]!["maintain"]!);
    }
}
