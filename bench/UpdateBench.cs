/*
 * Times a complete client update against a plain parallel download of the same files. Publish
 * writes the files, a bundle that lists them and the configuration into a folder that a local
 * realm serves. Update then takes the modules through version check, file check and download by
 * running frames, while Fetch gets the files that ReadList found in the published list. Both
 * delete what their previous round left, so each round starts from nothing.
 */
using System;
using System.IO;
using System.Linq;
using System.Net.Http;
using System.Security.Cryptography;
using System.Threading;
using System.Threading.Tasks;
using Brimhold.Engine;
using Brimhold.Formats.Bundles;
using Brimhold.Realm;
using Brimhold.Toolkit.Resources;
using LiteDB;
using Quarn.Modular;
using Quarn.Modular.Database;
using Quarn.Modular.Ioc;
using Quarn.Modular.Update;

namespace Brimhold.Bench;

/// <summary>
/// An update of 2,000 files with 200 MB, beside one HTTP client that fetches eight files at a time, hashes and writes them, and stores
/// all records at once.
/// </summary>
public static class UpdateBench
{
    private const int Count = 2000, Length = 100_000;
    private const string List = "moduleinfo/base.bundle";

    public static void Run()
    {
        var root = Directory.CreateTempSubdirectory("brimhold-bench-").FullName;
        Publish(root + "/published");
        using (var realm = Brimhold.Realm.Realm.Start(new RealmOptions { DataFolder = root + "/realm", FilesFolder = root + "/published" }))
        using (var host = new EngineHost(new HostOptions { Graphics = false, DataFolder = root + "/data", ContentFolder = root + "/content" }))
        {
            // Leads every host name to the realm on this machine, so that the made-up hosts in the
            // configuration and in Fetch can be reached. The map is static and outlives the realm,
            // hence the Clear after the measurement.
            WebHosts.Map("*", "127.0.0.1", realm.Port);
            WebHosts.RealmCertificate = realm.Certificate;
            var files = ReadList(root);
            Measure.Ratio("2,000 files, 200 MB", () => Update(host), () => Fetch(root + "/plain", files), 5);
            WebHosts.Clear();
        }
        // Comes after both using blocks, since host and realm keep their data below this folder
        // until they are disposed.
        Directory.Delete(root, true);
    }

    private static void Publish(string folder)
    {
        var bytes = new byte[Length];
        // The fixed seed gives the same bytes in every run. One buffer serves all files, so each
        // is written and hashed before the next round overwrites it.
        var random = new Random(1);
        var list = new StringWriter();
        Directory.CreateDirectory(folder + "/moduleinfo");
        for (var i = 0; i < Count; i++)
        {
            random.NextBytes(bytes);
            // Fifty folders with 40 files each: file 123 goes to f23/123.bundle.
            Directory.CreateDirectory($"{folder}/f{i % 50}");
            File.WriteAllBytes($"{folder}/f{i % 50}/{i}.bundle", bytes);
            // Writes the item's text form, one per line, which ParseList has to understand when
            // ReadList reads it back.
            list.WriteLine(Describe($"f{i % 50}/{i}.bundle", bytes));
        }
        var bundle = new BundleWriter();
        bundle.Add("base", AssetKinds.Text, System.Text.Encoding.UTF8.GetBytes(list.ToString()), []);
        using (var file = File.Create($"{folder}/{List}"))
            bundle.Write(file);
        // The list's own size and MD5 go into the configuration, so its bundle must be complete
        // and closed on disk by now.
        var module = new ResModuleInfo { name = "base", flag = 1, assetItem = Describe(List, File.ReadAllBytes($"{folder}/{List}")) };
        var configuration = new ApplicationConfig { resVersion = "2.0", resUrl = "https://files.example", resModuleList = [module] };
        ApplicationConfig.SaveToFile($"{folder}/{UpdateConfig.applicationConfigName}", configuration);
    }

    private static AssetItemInfo Describe(string name, byte[] bytes)
    {
        // Lower-case hex, the same form that Fetch computes for its comparison.
        var md5 = Convert.ToHexStringLower(MD5.HashData(bytes));
        return new AssetItemInfo { name = name, hash = md5, md5 = md5, size = bytes.Length };
    }

    private static AssetItemInfo[] ReadList(string root)
    {
        using var bundle = BundleFile.Open($"{root}/published/{List}");
        return [.. AssetItemInfo.ParseList(System.Text.Encoding.UTF8.GetString(bundle.Read(bundle.Entries[0])))];
    }

    /// <summary>From the version check to the last record, with an empty data folder, as a client does it in its frames.</summary>
    private static void Update(EngineHost host)
    {
        // Files, records and preferences of an earlier round would spare this one work, so they go
        // first.
        Delete(UpdateConfig.UPDATE_ASSET_PATH);
        File.Delete(Folders.PersistentData + "/database.db");
        File.Delete(Folders.PersistentData + "/database-log.db");
        Preferences.DeleteAll();
        var core = new Core();
        foreach (var type in new[] { typeof(DatabaseModule), typeof(ApplicationModule), typeof(ResPackModule), typeof(AssetsFileModule), typeof(AssetBundleModule) })
            core.AddModule((IModule)IoCRepository.Instance.Create(type, type));
        core.Init();
        core.Inject();
        core.Start();
        UpdateEventType step = default;
        // The callbacks below only set step. This runs host and core frame by frame until the
        // wanted state is there; the short sleep leaves time to other threads.
        void Until(Func<bool> done)
        {
            while (!done())
            {
                host.RunFrame(1 / 60f);
                core.Update(1 / 60f);
                Thread.Sleep(1);
            }
        }
        IoCRepository.Instance.Get<IApplicationService>()!.RunAppVerCheck("https://config.example", "1.0", s => step = s, false);
        Until(() => step == UpdateEventType.APP_VER_CHECK_FINISH);
        IoCRepository.Instance.Get<IResPackService>()!.UpdateResPackInfo();
        var files = IoCRepository.Instance.Get<IAssetsCheckService>()!;
        files.RunAssetsFileCheck("1.0", s => step = s, AssetFileDownType.ASSET_TYPE_NOW);
        Until(() => step == UpdateEventType.ASSET_NEED_UPDATE);
        files.RunAssetsFileUpdate(AssetFileDownType.ASSET_TYPE_NOW);
        // Relies on the order of the enum: the finish and whatever is declared with a higher value
        // end the wait. The check after it then lets only the finish itself pass.
        Until(() => step >= UpdateEventType.ASSET_CHECK_FINISH);
        if (step != UpdateEventType.ASSET_CHECK_FINISH)
            throw new InvalidOperationException($"The update ended with {step}");
        core.Dispose();
    }

    private static void Fetch(string folder, AssetItemInfo[] files)
    {
        Delete(folder);
        Directory.CreateDirectory(folder);
        using var client = new HttpClient(WebHosts.NewHandler());
        var eight = new ParallelOptions { MaxDegreeOfParallelism = 8 };
        Parallel.ForEachAsync(files, eight, async (file, cancel) =>
        {
            var bytes = await client.GetByteArrayAsync($"https://files.example/{file.name}", cancel);
            if (Convert.ToHexStringLower(MD5.HashData(bytes)) != file.md5)
                throw new InvalidDataException(file.name);
            var path = $"{folder}/{file.name}";
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            await File.WriteAllBytesAsync(path, bytes, cancel);
        }).Wait();
        // Wait returns once all files are written, and throws if a hash was wrong, so records are
        // stored only for a complete set.
        using var database = new LiteDatabase(folder + "/plain.db");
        database.GetCollection<AssetItemCacheData>("files").InsertBulk(
            files.Select(file => new AssetItemCacheData { name = file.name, hash = file.hash, size = file.size }));
    }

    private static void Delete(string folder)
    {
        if (Directory.Exists(folder))
            Directory.Delete(folder, true);
    }
}
