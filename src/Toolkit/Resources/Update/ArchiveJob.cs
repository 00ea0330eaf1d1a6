using System;
using System.Collections.Concurrent;
using System.Collections.Generic;
using System.IO;
using System.Security.Cryptography;
using System.Threading;
using System.Threading.Tasks;
using ICSharpCode.SharpZipLib.Zip;
using Quarn.Modular.Update;

namespace Brimhold.Toolkit.Resources;

/// <summary>
/// Unpacks one downloaded archive in the background. Each file takes its place when it is complete and as its list says.
/// </summary>
internal sealed class ArchiveJob : IDisposable
{
    private const int BufferLength = 4096;

    private readonly CancellationTokenSource cancel = new();
    private readonly Dictionary<string, AssetItemInfo> missing;
    private readonly string folder;
    private readonly Task task;

    /// <param name="wanted">What is to be taken from the archive, all of which must be there.</param>
    public ArchiveJob(string path, string folder, string password, IEnumerable<AssetItemInfo> wanted)
    {
        this.folder = folder;
        missing = [];
        foreach (var item in wanted)
            missing[item.name] = item;
        task = Task.Run(() => Unpack(path, password));
    }

    /// <summary>What has been put in its place and not yet been taken from here.</summary>
    public ConcurrentQueue<AssetItemInfo> Installed { get; } = [];

    public bool IsDone => task.IsCompleted;

    /// <summary>Why the archive is not completely unpacked; null when it is.</summary>
    public Exception? Failure => task.Exception?.InnerException;

    /// <summary>Waits for the end of the file that is being written.</summary>
    public void Dispose()
    {
        cancel.Cancel();
        Task.WhenAny(task).Wait();
        cancel.Dispose();
    }

    private void Unpack(string path, string password)
    {
        using (var zip = new ZipFile(path) { Password = password })
        {
            foreach (ZipEntry entry in zip)
            {
                cancel.Token.ThrowIfCancellationRequested();
                if (!entry.IsFile || entry.Size <= 0)
                    throw new InvalidDataException($"\"{entry.Name}\" is no file with a content");
                if (missing.Remove(entry.Name, out var item))
                    Install(zip, entry, item);
            }
        }
        foreach (var name in missing.Keys)
            throw new InvalidDataException($"{name} is missing, and {missing.Count - 1} more");
        File.Delete(path);
    }

    private void Install(ZipFile zip, ZipEntry entry, AssetItemInfo item)
    {
        if (!UpdateWeb.IsFileName(entry.Name))
            throw new InvalidDataException($"\"{entry.Name}\" would lie outside its folder");
        string target = $"{folder}/{entry.Name}", part = target + UpdateWeb.PartSuffix;
        Directory.CreateDirectory(Path.GetDirectoryName(target)!);
        using (var source = zip.GetInputStream(entry))
        using (var file = new FileStream(part, FileMode.Create, FileAccess.Write))
        using (var md5 = IncrementalHash.CreateHash(HashAlgorithmName.MD5))
        {
            var buffer = new byte[BufferLength];
            for (int count; (count = source.Read(buffer)) > 0;)
            {
                md5.AppendData(buffer, 0, count);
                file.Write(buffer, 0, count);
                // What unpacks to more than its list says would fill the disk for nothing.
                if (file.Position > item.size)
                    break;
            }
            if (file.Position != item.size || Convert.ToHexStringLower(md5.GetCurrentHash()) != item.md5)
                throw new InvalidDataException($"{entry.Name} is not as its list says");
        }
        File.Move(part, target, true);
        Installed.Enqueue(item);
    }
}
