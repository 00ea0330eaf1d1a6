using System;
using System.IO;

namespace Brimhold.Art;

/// <summary>
/// Draws the sample pack's own art: models of flat-coloured triangles and the pictures of its user interface.
/// <c>dotnet run --project tools/Art -- content</c> writes it anew; the same program always writes the same files.
/// </summary>
internal static class Program
{
    private static int Main(string[] arguments)
    {
        if (arguments.Length != 1)
        {
            Console.Error.WriteLine("Art CONTENT");
            return 2;
        }
        var models = Directory.CreateDirectory(Path.Combine(arguments[0], "valley")).FullName;
        var pictures = Directory.CreateDirectory(Path.Combine(arguments[0], "ui", "pictures")).FullName;
        Valley.Write(models);
        Valley.Lamps().Save(Path.Combine(Directory.CreateDirectory(Path.Combine(arguments[0], "showcase", "vista")).FullName, "ValleyLamps.glb"));
        InterfaceArt.Write(pictures);
        PlaceArt.Write(pictures);
        var launch = Directory.CreateDirectory(Path.Combine(arguments[0], "builtin", "launch")).FullName;
        InterfaceArt.WriteLaunch(launch);
        LaunchArt.Write(launch);
        PlatformArt.Write(Directory.CreateDirectory(Path.Combine(arguments[0], "builtin", "ORNSDK", "Images", "Browser")).FullName);
        PlatformArt.WriteStars(Directory.CreateDirectory(Path.Combine(arguments[0], "builtin", "ORNSDK", "Images", "AppRating")).FullName);
        AccountArt.Write(Path.Combine(arguments[0], "builtin", "ORNSDK", "Images", "Account"));
        PortraitArt.Write(Path.Combine(arguments[0], "builtin", "ORNSDK", "Gallery"));
        AgreementArt.Write(Directory.CreateDirectory(Path.Combine(arguments[0], "builtin", "ORNSDK", "Images", "AgreementSigning")).FullName);
        var camp = Directory.CreateDirectory(Path.Combine(arguments[0], "showcase", "camp")).FullName;
        EffectArt.Write(camp);
        Camp.Write(camp);
        Tune.WriteFire(camp);
        var square = Directory.CreateDirectory(Path.Combine(arguments[0], "showcase", "organ")).FullName;
        Tune.Write(square);
        Square.Write(square);
        EffectArt.WriteNotes(square);
        var play = Directory.CreateDirectory(Path.Combine(arguments[0], "showcase", "play")).FullName;
        Film.Write(Path.Combine(play, "DragonNight.webm"), Path.Combine(square, "DanceLute.ogg"));
        Theatre.Write(play);
        EffectArt.WriteGlow(play, "LampGlow");
        Wordmark.Write(launch);
        Folk.Write(Directory.CreateDirectory(Path.Combine(arguments[0], "showcase", "folk")).FullName);
        Soldiers.Write(Directory.CreateDirectory(Path.Combine(arguments[0], "crowds")).FullName);
        var field = Directory.CreateDirectory(Path.Combine(arguments[0], "crowds", "field")).FullName;
        Field.Write(field);
        CrowdSounds.Write(field);
        Watchtower.Write(Directory.CreateDirectory(Path.Combine(arguments[0], "crowds", "tower")).FullName);
        var border = Directory.CreateDirectory(Path.Combine(arguments[0], "showcase", "border")).FullName;
        // Outside of the castle and the village; the scene's camera has the same border.
        Valley.Border(new(-21, -13), new(26, 27)).Save(Path.Combine(border, "ValleyBorder.glb"));
        var market = Directory.CreateDirectory(Path.Combine(arguments[0], "showcase", "market")).FullName;
        Market.Write(market);
        Sounds.WriteBustle(market);
        var audio = Directory.CreateDirectory(Path.Combine(arguments[0], "audio")).FullName;
        Sounds.Write(audio);
        LandTune.Write(audio);
        OpenAirSounds.Write(audio);
        WorldArt.Write(Directory.CreateDirectory(Path.Combine(arguments[0], "worldmap", "models")).FullName);
        CloudArt.WriteHeaps(Path.Combine(arguments[0], "worldmap"));
        CloudArt.WritePuffs(Directory.CreateDirectory(Path.Combine(arguments[0], "worldmap", "fog", "mist")).FullName);
        WildsArt.Write(Directory.CreateDirectory(Path.Combine(arguments[0], "land", "models")).FullName);
        MarchArt.Write(Directory.CreateDirectory(Path.Combine(arguments[0], "march")).FullName);
        var cellar = Directory.CreateDirectory(Path.Combine(arguments[0], "cellar")).FullName;
        CellarArt.Write(cellar);
        CellarSounds.Write(cellar);
        CityArt.Write(Directory.CreateDirectory(Path.Combine(arguments[0], "city")).FullName);
        ShopArt.Write(Directory.CreateDirectory(Path.Combine(arguments[0], "shop")).FullName);
        var battle = Directory.CreateDirectory(Path.Combine(arguments[0], "battle")).FullName;
        FightArt.Write(battle);
        FightSigns.Write(battle);
        FightTune.Write(battle);
        FairArt.Write(Directory.CreateDirectory(Path.Combine(arguments[0], "fair", "pictures")).FullName);
        HudArt.Write(
            Directory.CreateDirectory(Path.Combine(arguments[0], "hud", "signs")).FullName, Directory.CreateDirectory(Path.Combine(arguments[0], "hud", "lines")).FullName);
        LanternArt.Write(Directory.CreateDirectory(Path.Combine(arguments[0], "hud", "instanced")).FullName);
        GuideArt.Write(Directory.CreateDirectory(Path.Combine(arguments[0], "guide")).FullName);
        var opening = Directory.CreateDirectory(Path.Combine(arguments[0], "opening")).FullName;
        HoldArt.Write(opening);
        RidersArt.Write(opening);
        HoldSounds.Write(opening, audio);
        return 0;
    }
}
