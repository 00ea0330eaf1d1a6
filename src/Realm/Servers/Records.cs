using System;
using System.Collections.Generic;
using System.IO;
using Brimhold.Formats;
using Google.Protobuf;

namespace Brimhold.Realm.Servers;

/// <summary>What the servers must not forget, as a file of messages for each name. A file is replaced whole, so a killed realm loses nothing that it has answered for.</summary>
/// <param name="folder">null keeps nothing.</param>
public sealed class Records(string? folder)
{
    /// <returns>nothing for a name under which nothing was kept, or only what is damaged</returns>
    public List<T> Read<T>(string name) where T : IMessage<T>, new()
    {
        var messages = new List<T>();
        if (folder is null || !File.Exists(PathOf(name)))
            return messages;
        var path = PathOf(name);
        try
        {
            using var file = File.OpenRead(path);
            var parser = new MessageParser<T>(() => new T());
            while (file.Position < file.Length)
                messages.Add(parser.ParseDelimitedFrom(file));
            return messages;
        }
        catch (InvalidProtocolBufferException e)
        {
            Console.Error.WriteLine($"{path} is damaged and put aside: {e.Message}");
            File.Move(path, path + ".damaged", true);
            return [];
        }
    }

    public bool Has(string name) => folder is not null && File.Exists(PathOf(name));

    public void Write(string name, params IEnumerable<IMessage> messages)
    {
        if (folder is null)
            return;
        var path = PathOf(name);
        try
        {
            Directory.CreateDirectory(folder);
            WholeFile.Write(path, file =>
            {
                foreach (var message in messages)
                    message.WriteDelimitedTo(file);
            });
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Console.Error.WriteLine($"{path} can't be written: {e.Message}");
        }
    }

    private string PathOf(string name) => Path.Combine(folder!, name);
}
