using System;
using System.Collections.Concurrent;
using System.Collections.Generic;
using System.IO;
using System.Security.Cryptography;
using System.Text;
using Microsoft.AspNetCore.Http;

namespace Brimhold.Realm.Services;

/// <summary>Keeps the latest files that clients send in, as long as the realm runs. Open to all threads.</summary>
public sealed class FileStorage
{
    private const int NoFile = 1001, WrongSignature = 1002;

    /// <summary>Bytes that each file takes besides its own and its name's.</summary>
    private const int Remembering = 200;

    /// <summary>The names in the order in which their files came, with the bytes that they take.</summary>
    private readonly Queue<(string Name, int Length)> order = [];
    private long length;

    /// <summary>By their names in the storage.</summary>
    public ConcurrentDictionary<string, byte[]> Files { get; } = new();

    /// <summary>Of all files together, with their names.</summary>
    internal long MostBytes { get; set; } = 256 << 20;

    internal ServiceAnswer Take(ServiceRequest request)
    {
        if (request.Files.GetFile("video") is not { } file)
            return ServiceAnswer.Refusal(NoFile, "There is no file");
        string game = request["g_id"], expected = Convert.ToHexStringLower(MD5.HashData(Encoding.ASCII.GetBytes(game + file.FileName + SampleGame.StorageKey)));
        if (request["sign"] != expected)
            return ServiceAnswer.Refusal(WrongSignature, "The signature is wrong");
        Keep(file);
        return ServiceAnswer.Data($"https://files.brimhold.example/storage/{game}/{file.FileName}");
    }

    /// <summary>From a web page, whose token lets it store something.</summary>
    internal ServiceAnswer TakeFromPage(ServiceRequest request)
    {
        if (request["token"].Length == 0 || request["filename"].Length == 0)
            return ServiceAnswer.Refusal(NoFile, "There is no file");
        Keep(request["filename"], request.Body);
        return ServiceAnswer.Data(new { url = $"https://files.brimhold.example/storage/{Uri.EscapeDataString(request["filename"])}" });
    }

    /// <summary>A report of a problem, perhaps with a file.</summary>
    internal ServiceAnswer TakeReport(ServiceRequest request)
    {
        var expected = Convert.ToHexStringLower(HMACMD5.HashData(Encoding.UTF8.GetBytes(SampleGame.IncidentKey), Encoding.UTF8.GetBytes(request.SignedFields)));
        if (request["sign"] != expected)
            return ServiceAnswer.Refusal(WrongSignature, "The signature is wrong");
        if (request.Files.GetFile("post_file") is { } file)
            Keep(file);
        return ServiceAnswer.Data(null);
    }

    private void Keep(IFormFile file)
    {
        using var copy = new MemoryStream();
        file.CopyTo(copy);
        Keep(file.FileName, copy.ToArray());
    }

    private void Keep(string name, byte[] file)
    {
        lock (order)
        {
            Files[name] = file;
            var size = file.Length + 2 * name.Length + Remembering;
            order.Enqueue((name, size));
            length += size;
            while (length > MostBytes)
            {
                var oldest = order.Dequeue();
                length -= oldest.Length;
                Files.TryRemove(oldest.Name, out _);
            }
        }
    }
}

/// <summary>Takes the messages of the client's debugger. Open to all threads.</summary>
public sealed class DebugRoom
{
    private const int Kept = 300;

    /// <summary>The latest, as JSON, the oldest first.</summary>
    public ConcurrentQueue<string> Messages { get; } = new();

    internal ServiceAnswer Take(ServiceRequest request)
    {
        Messages.Keep(Encoding.UTF8.GetString(request.Body), Kept);
        return ServiceAnswer.Data(null);
    }
}
