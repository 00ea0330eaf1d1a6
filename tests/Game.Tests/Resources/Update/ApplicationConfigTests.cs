using System;
using System.IO;
using System.Text;
using System.Text.Json;
using Quarn.Modular.Update;
using Xunit;

namespace Brimhold.Game.Tests.Resources;

public class ApplicationConfigTests
{
    private static readonly ApplicationConfig sample = new()
    {
        appVersion = "1.4.0",
        resVersion = "1.4.2",
        resUrl = "https://files.example",
        updateDir = "r 7/ü",
        jumpAppStore = true,
        resModuleList =
        [
            new() { name = "base", flag = 1, assetItem = new() { name = "lists/base.bundle", hash = "h", md5 = "m", size = -5, bZip = 1 } },
            new() { name = "localize-en", type = "localize", bUse = true, zipItem = new() { name = "en.zip", size = int.MaxValue, bAutoToLower = false } },
        ],
    };

    [Fact]
    public void TheRecordSurvivesItsBinaryForm()
    {
        var read = ApplicationConfig.FromBytes(sample.ToBytes());

        Assert.Equal(Describe(sample), Describe(read));
        Assert.Equal(Describe(new()), Describe(ApplicationConfig.FromBytes(new ApplicationConfig().ToBytes())));
    }

    [Fact]
    public void DamagedRecordsAreNone()
    {
        var whole = sample.ToBytes();
        for (var length = 0; length < whole.Length; length++)
            Assert.Null(ApplicationConfig.FromBytes(whole[..length]));
        // Whatever a changed byte makes of the record, reading it doesn't throw.
        for (var i = 0; i < whole.Length; i++)
        {
            var changed = (byte[])whole.Clone();
            changed[i] ^= 0x81;
            _ = ApplicationConfig.FromBytes(changed);
        }
        Assert.Null(ApplicationConfig.FromBytes(Encoding.UTF8.GetBytes("<html>not found</html>")));
    }

    [Fact]
    public void ARecordThatAnnouncesBillionsOfPlacesIsNone()
    {
        // The list of modules stands last: their number, the kind and name of their class, its library, and the end.
        var record = new ApplicationConfig().ToBytes();
        var behind = 1 + 1 + typeof(ResModuleInfo).FullName!.Length + 4 + 1;
        var count = BitConverter.GetBytes(1_900_000_000);
        count.CopyTo(record, record.Length - behind - 4);
        const byte EmptyPlaces = 14;
        Assert.Null(ApplicationConfig.FromBytes([.. record[..^1], EmptyPlaces, .. count, record[^1]]));
    }

    [Fact]
    public void AnXmlRecordBecomesABinaryOne()
    {
        var file = Path.GetTempFileName();
        File.WriteAllText(file, """
            <ApplicationConfig>
              <appVersion /><resVersion>1.4.2</resVersion><jumpAppStore>true</jumpAppStore>
              <resModuleList>
                <ResModuleInfo>
                  <name>localize-en</name><type>localize</type><bUse>true</bUse><flag>1</flag>
                  <assetItem><name>en.bundle</name><hash>h</hash><md5>m</md5><size>12</size><bZip>0</bZip><bAutoToLower>false</bAutoToLower></assetItem>
                  <zipItem />
                </ResModuleInfo>
              </resModuleList>
            </ApplicationConfig>
            """);

        ApplicationConfig.LoadTxtConfig2Bin(file);

        var config = ApplicationConfig.LoadConfigByPath(file);
        File.Delete(file);
        Assert.Equal(Describe(new()
        {
            resVersion = "1.4.2",
            jumpAppStore = true,
            resModuleList =
            [
                new()
                {
                    name = "localize-en", type = "localize", bUse = true, flag = 1,
                    assetItem = new() { name = "en.bundle", hash = "h", md5 = "m", size = 12, bAutoToLower = false },
                },
            ],
        }), Describe(config));
        Assert.Null(ApplicationConfig.LoadConfigByPath(file));
    }

    [Fact]
    public void FileListsAreReadLineByLine()
    {
        var written = new AssetItemInfo { name = "UI/Map.bundle", hash = "h1", md5 = "m1", size = 7, bZip = 1 }.ToString();

        var items = AssetItemInfo.ParseList($"# comment\r\n//too\r\n\r\n  {written}  \rMap.en | h | m | many | x\na|b|c|4");

        Assert.Equal("ui/map.bundle\t\t|h1\t\t|m1\t\t|7\t\t|1", written);
        Assert.Equal(["ui/map.bundle\t\t|h1\t\t|m1\t\t|7\t\t|1", "Map.en\t\t|h\t\t|m\t\t|0\t\t|0", "\t\t|\t\t|\t\t|0\t\t|0"], items.ConvertAll(i => i.ToString()));
    }

    private static string Describe(ApplicationConfig? config) => JsonSerializer.Serialize(config, new JsonSerializerOptions { IncludeFields = true });
}
