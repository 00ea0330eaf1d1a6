using System;
using System.IO;
using SkiaSharp;

namespace Brimhold.Art;

/// <summary>
/// The buttons and signs of the ways to log in, for the platform's account panels. All platforms look alike: a letter in a ring, on a
/// button of the game's own style, which is gold where the text on it is dark.
/// </summary>
internal static class AccountArt
{
    private const string Theme = "_yellow_g";

    private static readonly SKColor ink = new(0xFF1B2436), parchment = new(0xFFF5EDDB), gold = new(0xFFE6B75A), goldLight = new(0xFFFFE2A0);

    // What the pictures are called; what the icon on the buttons is called, if not the same; whether the text on the button is dark; the sign.
    private static readonly (string Name, string? Icon, bool IsDark, Action<SKCanvas, SKColor> Sign)[] ways =
    [
        ("account", "orn", true, Tower),
        ("apple", null, false, Letter("A")),
        ("facebook", null, false, Letter("f")),
        ("google", null, true, Letter("G")),
        ("gamecenter", null, true, Pad),
        ("google_pgs", null, false, Pad),
        ("huawei", null, false, Letter("H")),
        ("steam", null, false, Letter("S")),
        ("vk", null, false, Letter("V")),
        ("wechat", null, false, Speech),
        ("device", "device_light", false, Device),
    ];

    public static void Write(string folder)
    {
        string Folder(string name) => Directory.CreateDirectory(Path.Combine(folder, name)).FullName;
        string login = Folder("UIAccountLogin"), switching = Folder("UIAccountSwitching"), profile = Folder("UIProfileManagement");
        foreach (var (name, icon, isDark, sign) in ways)
        {
            Button(login, name, isDark ? new SKColor(0xFFF2CB74) : new SKColor(0xFF5877AE), isDark ? new SKColor(0xFFB98534) : new SKColor(0xFF33496F));
            Sign(switching, $"account_switching_icon_{icon ?? name}", isDark ? ink : parchment, sign);
            Sign(profile, $"account_manager_{name}_icon", gold, sign);
        }
        Button(login, "device_disable", new SKColor(0xFF3A465C), new SKColor(0xFF2A3447));
        Sign(switching, "account_switching_icon_device_disable", parchment.WithAlpha(150), Device);
        Sign(profile, "account_manager_realname_icon", goldLight, (c, color) => Card(c, color, true));
        Sign(profile, "account_manager_unrealname_icon", parchment, (c, color) => Card(c, color, false));
    }

    private static void Button(string folder, string name, SKColor top, SKColor bottom) => InterfaceArt.Save(folder, $"bg_{name}{Theme}", 96, 96,
        """{ "pixelsPerUnit": 200, "border": { "x": 38, "y": 38, "z": 38, "w": 38 } }""" + "\n", c => InterfaceArt.Raised(c, top, bottom));

    private static void Sign(string folder, string name, SKColor color, Action<SKCanvas, SKColor> draw) =>
        InterfaceArt.Save(folder, name + Theme, 96, 96, null, c => draw(c, color));

    private static Action<SKCanvas, SKColor> Letter(string letter) => (c, color) =>
    {
        using var line = InterfaceArt.Line(color, 6);
        c.DrawCircle(48, 48, 38, line);
        using var face = SKTypeface.FromFamilyName("Noto Sans", SKFontStyle.Bold);
        using var font = new SKFont(face, 50) { Edging = SKFontEdging.Antialias };
        using var ink = InterfaceArt.Plain(color);
        font.MeasureText(letter, out var box);
        c.DrawText(letter, 48 - box.MidX, 48 - box.MidY, SKTextAlign.Left, font, ink);
    };

    private static void Tower(SKCanvas c, SKColor color)
    {
        using var ink = InterfaceArt.Plain(color);
        foreach (var x in new[] { 20, 40, 60 })
            c.DrawRect(x, 14, 14, 14, ink);
        c.DrawRect(20, 26, 54, 12, ink);
        using var wall = new SKPathBuilder();
        wall.MoveTo(28, 42);
        wall.LineTo(66, 42);
        wall.LineTo(72, 84);
        wall.LineTo(22, 84);
        wall.Close();
        using var outline = wall.Detach();
        c.DrawPath(outline, ink);
        using var gate = new SKPaint { BlendMode = SKBlendMode.Clear, IsAntialias = true };
        c.DrawRoundRect(39, 60, 16, 40, 8, 8, gate);
    }

    private static void Device(SKCanvas c, SKColor color)
    {
        using var line = InterfaceArt.Line(color, 7);
        c.DrawRoundRect(26, 10, 44, 76, 9, 9, line);
        c.DrawLine(42, 74, 54, 74, line);
    }

    private static void Pad(SKCanvas c, SKColor color)
    {
        using var line = InterfaceArt.Line(color, 7);
        c.DrawRoundRect(10, 26, 76, 46, 22, 22, line);
        c.DrawLine(26, 49, 42, 49, line);
        c.DrawLine(34, 41, 34, 57, line);
        using var ink = InterfaceArt.Plain(color);
        c.DrawCircle(60, 55, 5, ink);
        c.DrawCircle(70, 43, 5, ink);
    }

    private static void Speech(SKCanvas c, SKColor color)
    {
        using var line = InterfaceArt.Line(color, 7);
        c.DrawRoundRect(12, 18, 72, 48, 20, 20, line);
        c.DrawLine(34, 66, 26, 82, line);
        c.DrawLine(26, 82, 50, 67, line);
        using var ink = InterfaceArt.Plain(color);
        foreach (var x in new[] { 34, 48, 62 })
            c.DrawCircle(x, 42, 4.5f, ink);
    }

    /// <summary>A card with a name on it, and with a tick when the name is proven.</summary>
    private static void Card(SKCanvas c, SKColor color, bool isProven)
    {
        using var line = InterfaceArt.Line(color, 6);
        c.DrawRoundRect(10, 20, 76, 56, 9, 9, line);
        c.DrawCircle(32, 42, 8, line);
        c.DrawLine(22, 62, 42, 62, line);
        if (isProven)
        {
            c.DrawLine(54, 48, 61, 56, line);
            c.DrawLine(61, 56, 75, 38, line);
            return;
        }
        c.DrawLine(54, 42, 74, 42, line);
        c.DrawLine(54, 56, 68, 56, line);
    }
}
