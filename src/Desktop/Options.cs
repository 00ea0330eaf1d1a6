/*
 * Turns the command line into settings for the client and for the realm it may start itself. Parse
 * walks over the words, pairs each name with its value and hands both to Set, which checks and
 * stores them. Names that RealmOptions knows are passed on to it, so their rules live there.
 * Whatever can't be understood ends in a FormatException whose message is meant for the player.
 */
using System;
using System.Collections.Generic;
using System.Globalization;
using Brimhold.Engine;
using Brimhold.Realm;

namespace Brimhold.Desktop;

/// <summary>What the command line asks for.</summary>
internal sealed class Options
{
    public const string Usage = """
        Brimhold [--realm ADDRESS | --port NUMBER --notice KIND[:MINUTES]... --region REGION --age AGE[:FROM-TO]] [--size WIDTHxHEIGHT] [--shot FILE@SECONDS]... [--input FILE] [--quit-after SECONDS] [--times]
          --realm       the https address of a realm; without it the game brings one of its own
          --port        opens the game's own realm there, and on the three next ones, for other players of this machine
          --notice      what the own realm tells its clients: optionalupdate, newclient, requiredclient, agedclient, oldclient or maintenance
          --region      whose law counts in the own realm, and so what players have to sign: none, other, europe or korea
          --age         plays in mainland China, whose law asks for it: guest, verifying, minor or adult; FROM-TO are the hours for minors and guests
          --size        the window's size in pixels; without it a phone's shape, as tall as the display allows
          --shot        writes the frame at that time as a PNG file; can be given several times
          --input       plays the timed touches and keys of a text file, or with - of the standard input
          --quit-after  ends the game by itself
          --times       tells each step on the console, with the seconds since the start
        It ends with 0; with 2 if these words can't be understood, 3 if a game is already running with the same data, 4 without
        graphics, 5 if its packed content is missing, 6 if it can't keep its data.
        """;

    /// <summary>
    /// Null without --realm.
    /// </summary>
    public Uri? Realm { get; private set; }

    /// <summary>What the game's own realm is started with.</summary>
    public RealmOptions OwnRealm { get; private set; } = new() { DataFolder = Folders.Data + "/realm", FilesFolder = Folders.ApplicationData + "/realm" };

    /// <summary>
    /// Width and Height stay 0 without --size, and are only set together.
    /// </summary>
    public int Width { get; private set; }

    public int Height { get; private set; }

    /// <summary>In the order of their times.</summary>
    public List<(string File, double Seconds)> Shots { get; } = [];

    public string? InputFile { get; private set; }

    /// <summary>
    /// Null when the game isn't to end by itself.
    /// </summary>
    public double? QuitAfter { get; private set; }

    public bool Times { get; private set; }

    /// <exception cref="FormatException">The line can't be understood; the message says why.</exception>
    public static Options Parse(string[] arguments)
    {
        var options = new Options();
        for (var i = 0; i < arguments.Length; i++)
        {
            var name = arguments[i];
            // Handled before the others because it has no value; below, the next word would be
            // taken as one.
            if (name == "--times")
            {
                options.Times = true;
                continue;
            }
            // An option with a value has to be named here, in Set and in the usage text. One that
            // is missing here is refused; one that is missing only in Set would go to the realm's
            // options.
            if (name is not ("--realm" or "--size" or "--shot" or "--input" or "--quit-after") && !RealmOptions.Has(name))
                throw new FormatException($"Unknown option {name}");
            // Steps on to the value, which is taken as it is: after --input, even --times would be
            // a file name. A name at the very end has none and is refused.
            if (++i == arguments.Length)
                throw new FormatException($"{name} needs a value");
            options.Set(name, arguments[i]);
        }
        // Shots can be given in any order, so they are sorted once all are known.
        options.Shots.Sort((a, b) => a.Seconds.CompareTo(b.Seconds));
        return options;
    }

    private void Set(string name, string value)
    {
        switch (name)
        {
            case "--realm":
                if (!Uri.TryCreate(value, UriKind.Absolute, out var address) || address.Scheme != Uri.UriSchemeHttps)
                    throw new FormatException($"--realm takes an https address, not {value}");
                Realm = address;
                break;
            case "--size":
                var sides = value.Split('x');
                // 1280x720 passes; 1280x fails at the empty second number, and 1x2x3 has too many
                // parts. The limits of 64 and 16384 are both allowed.
                if (sides.Length != 2 || !int.TryParse(sides[0], out var width) || !int.TryParse(sides[1], out var height)
                    || width is < 64 or > 16384 || height is < 64 or > 16384)
                    throw new FormatException($"--size takes WIDTHxHEIGHT in pixels, not {value}");
                (Width, Height) = (width, height);
                break;
            case "--shot":
                var at = value.LastIndexOf('@');
                if (at <= 0)
                    throw new FormatException($"--shot takes FILE@SECONDS, not {value}");
                Shots.Add((value[..at], Seconds(name, value[(at + 1)..])));
                break;
            case "--input":
                InputFile = value;
                break;
            case "--quit-after":
                QuitAfter = Seconds(name, value);
                break;
            default:
                // Parse lets only names through that Has accepts, apart from those above. With
                // gives back the options to keep, so each such word builds on the ones before.
                OwnRealm = OwnRealm.With(name, value);
                break;
        }
    }

    /// <summary>
    /// Reads a point as the decimal sign whatever the system's language, and exponents too: 1e3 is
    /// 1,000. Negative numbers, NaN and anything from 1,000,000 on fail the range.
    /// </summary>
    private static double Seconds(string name, string text) =>
        double.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var seconds) && seconds is >= 0 and < 1e6
            ? seconds
            : throw new FormatException($"{name} takes seconds, not {text}");
}
