/*
 * Builds the scene in which the tests of titles, numbers, talk and lines run. The constructor
 * makes the camera, packs the sample's pictures, loads shaders and catalogue into the shared
 * instances, and replaces the settings by plain ones whose sizes are easy to add up. Tests then
 * place units, give them titles and let frames pass. Atlases and HudSetting are shared, so
 * whatever a test changes there stays until something sets it again.
 */
using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Formats.Content;
using Brimhold.Framework.Serialize;
using Brimhold.Pack;
using Brimhold.Toolkit.Hud;
using Brimhold.Toolkit.Settings;

namespace Brimhold.Game.Tests.Hud;

/// <summary>A scene with a camera and the sample's signs, whose atlases are white. Pixels of the display are those of the window.</summary>
internal sealed class HudStage : IDisposable
{
    public const int Width = 1080, Height = 1920;

    /// <summary>Kinds of items.</summary>
    public const int Name = 1, Icon = 2, Bar = 3, Right = 4, Plate = 10;

    private readonly Stage stage;

    public HudStage(bool graphics = false)
    {
        stage = graphics ? new Stage(Width, Height) : new Stage();
        Camera = new GameObject("Camera") { Tag = "MainCamera" }.AddComponent<Camera>();
        Camera.ClearMode = CameraClear.Color;
        Camera.Background = Color.Black;
        // Set by hand, so that the shape of the view is the same with and without graphics.
        Camera.Aspect = Width / (float)Height;
        new GameObject("GameApp").AddComponent<GameConfig>().worldCamera = Camera;
        var signs = ContentLibrary.Read($"{Checkout.Content}/hud");
        AtlasMaker.Run(signs);
        Faults = [.. signs.Faults.Select(fault => fault.ToString())];
        // The shaders come from the content as text and are made known before HudInit, so that
        // materials can find them by name.
        foreach (var shader in signs.Assets.Where(a => a.Kind == "Shader"))
            Shader.FromText(System.Text.Encoding.UTF8.GetString(shader.Data.Span));
        HUDUtility.HudInit();
        var catalogue = signs.Assets.Single(a => a.Name == "assets_all").Data.ToArray();
        Atlases.Serialize(new CSerialize(SerializeType.read, catalogue, catalogue.Length));
        // Sprites are told here which atlas they belong to, which needs the whole catalogue to be
        // read.
        Atlases.MakeSpriteAtlasID();
        // Atlases are numbered from 1 without gaps, so the first number that gives none ends the
        // loop.
        for (var i = 1; Atlases.GetAtlasByID(i) is { } atlas; i++)
            atlas.m_MainTex = Texture2D.White;
        var font = new GameObject("Font").AddComponent<UIFont>();
        (font.mDynamicFont, font.mDynamicFontSize) = (Font.Default, 30);
        Atlases.Fonts[0] = font;
        // The first frame fits all sizes to the window.
        Frame();
        // This has to follow the first frame, which would overwrite the scales. With 1 and 1,
        // sizes in the descriptions are pixels.
        var settings = HudSetting.Instance;
        (settings.m_fScreenScaleX, settings.m_fScreenScaleY, settings.m_maxTitleLine) = (1, 1, 3);
        // Kinds described by an earlier test or by default would otherwise still be there.
        settings.titleAttibuteDict.Clear();
        settings.numberAttibuteDict.Clear();
        Describe(new HudTitleAttribute { titleType = Name, clrLeftUp = Color.White, m_fOffsetX = 3 });
        // Widths, offsets and alignments differ from kind to kind, so a mixed-up item shows in the
        // numbers.
        Describe(new HudTitleAttribute { titleType = Icon, bLockSize = true, Width = 40, Height = 40, m_fOffsetX = 5 });
        Describe(new HudTitleAttribute { titleType = Bar, Width = 100, Height = 20, alignType = HUDAlignType.align_center });
        Describe(new HudTitleAttribute { titleType = Right, bLockSize = true, Width = 30, Height = 30, alignType = HUDAlignType.align_right });
        Describe(new HudTitleAttribute { titleType = Plate, Width = 20, Height = 25, m_fOffsetX = -10 });
    }

    public Camera Camera { get; }

    /// <summary>What the packing tool has to say about the signs.</summary>
    public string[] Faults { get; }

    public static CAtlasMng Atlases => CAtlasMng.instance;

    public static int Sword => Atlases.SpriteNameToID("HudSword");

    public static int Heart => Atlases.SpriteNameToID("HudHeart");

    /// <summary>
    /// A second description of the same kind replaces the first, so a test can change the looks set
    /// above.
    /// </summary>
    public static void Describe(HudTitleAttribute look) => HudSetting.Instance.titleAttibuteDict[look.titleType] = look;

    /// <summary>A title whose items stand on one line.</summary>
    public static int AddTitle(Transform unit, params ReadOnlySpan<int> kinds)
    {
        var title = HUDUtility.RegisterTitle(unit, 0, false, false);
        HUDUtility.AddTitleLine(title, 1, 0, 0, 0, 0);
        foreach (var kind in kinds)
            HUDUtility.AddTitleLineItem(title, 1, kind);
        return title;
    }

    public static Transform AddUnit(float x, float y, float z)
    {
        var unit = new GameObject("Unit").Transform;
        unit.Position = new Vector3(x, y, z);
        return unit;
    }

    public void Frame(int count = 1, float delta = 1 / 60f) => stage.Frame(count, delta);

    public Picture Picture(string name) => stage.Picture(name);

    public void Dispose() => stage.Dispose();
}
