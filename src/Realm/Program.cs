/*
 * Turns the command line into RealmOptions and RealmFaults, starts a realm with them and keeps it
 * running until Ctrl+C. Main reads the folder first and then pairs of name and value, leaving most
 * settings to RealmOptions.With. The exit code is 0 after Ctrl+C, 2 for a command line that can't
 * be understood and 3 when the realm can't start.
 */
using System;
using System.IO;
using System.Net.Sockets;
using System.Threading;

namespace Brimhold.Realm;

/// <summary>Runs a realm by itself, for clients that are started with its address.</summary>
internal static class Program
{
    private const string Usage = """
        Serves what the pack tool has published, until it is ended with Ctrl+C.
        Usage: Brimhold.Realm FILES [--data FOLDER] [--port NUMBER] [--notice KIND[:MINUTES]]... [--region REGION] [--age AGE[:FROM-TO]] [--fault KIND[:PATH]]...
          --data   the folder for its certificate and accounts; without it that of the client's realm
          --port   the first of four in a row; without it free ones
          --notice what it tells its clients: optionalupdate, newclient, requiredclient, agedclient, oldclient or maintenance, which may have an end
          --region whose law counts for the players, and so what they have to sign: none, other, europe or korea
          --age    how old the players of the Chinese edition are: guest, verifying, minor or adult, and when those may play who aren't known to be adults
          --fault  slow, silent, refuse, cut, stall, damage or short, for all files and messages or those whose path contains the text;
                   messages have paths such as game/ChatLine; unheard, twice or processing for what the payment gateway answers to purchases
        """;

    private static int Main(string[] arguments)
    {
        // The folder and whole pairs make an odd count. An empty command line is even too, so
        // arguments[0] is read only if it exists.
        if (arguments.Length % 2 == 0 || arguments[0].StartsWith('-'))
            return Explain();
        // The variable replaces only the user's folder, and "realm" is still added to it; --data
        // replaces the whole path.
        var user = Environment.GetEnvironmentVariable("BRIMHOLD_DATA")
            ?? Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData), "Brimhold");
        var options = new RealmOptions { FilesFolder = arguments[0], DataFolder = Path.Combine(user, "realm") };
        var faults = new RealmFaults();
        try
        {
            for (var i = 1; i < arguments.Length; i += 2)
            {
                var value = arguments[i + 1];
                switch (arguments[i])
                {
                    case "--data":
                        options = options with { DataFolder = value };
                        break;
                    // Only the first colon divides: "cut:game/ChatLine" gives Cut and
                    // "game/ChatLine", and without a colon the text is empty. An unknown kind
                    // fails this guard and ends in the usage text.
                    case "--fault" when Enum.TryParse(value.Split(':')[0], true, out RealmFault fault):
                        faults.Add(fault, value.Contains(':') ? value[(value.IndexOf(':') + 1)..] : "");
                        break;
                    // With returns a changed copy, which has to be kept. "--port 8000" sets Port
                    // to 8000 and MessagePort to 8001; a bad value throws the FormatException
                    // caught below.
                    case var name when RealmOptions.Has(name):
                        options = options.With(name, value);
                        break;
                    default:
                        return Explain();
                }
            }
            using var realm = Realm.Start(options, faults);
            Console.WriteLine($"The realm is at https://127.0.0.1:{realm.Port}");
            using var end = new ManualResetEventSlim();
            // Without Cancel the process would end at once. Instead the wait below returns, and
            // leaving the block disposes of the realm.
            Console.CancelKeyPress += (_, key) =>
            {
                key.Cancel = true;
                end.Set();
            };
            end.Wait();
            return 0;
        }
        catch (FormatException e)
        {
            Console.Error.WriteLine(e.Message);
            return 2;
        }
        catch (Exception e) when (e is IOException or SocketException or UnauthorizedAccessException)
        {
            // A port that is taken arrives here as an IOException.
            Console.Error.WriteLine($"The realm can't start: {e.Message}");
            return 3;
        }
    }

    private static int Explain()
    {
        Console.Error.WriteLine(Usage);
        return 2;
    }
}
