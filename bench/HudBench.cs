/*
 * Measures the HUD's titles and flying numbers in an offscreen engine. Run has Prepare set up
 * shaders, atlas, font and styles, gives each of the units a title, and times the title update
 * against PlainLoop, which writes as many quads by hand. It then releases the titles and lets
 * MeasureBlows compare the frame in which numbers begin with frames in which they already fly. The
 * units and the clock are static, because Move, both ways of writing titles and the numbers all
 * use them.
 */
using System;
using System.IO;
using System.Runtime.InteropServices;
using System.Text;
using Brimhold.Engine;
using Brimhold.Engine.Tests;
using Brimhold.Framework.Serialize;
using Brimhold.Toolkit.Hud;
using Brimhold.Toolkit.Settings;

namespace Brimhold.Bench;

/// <summary>
/// 1,000 titles with a name, an icon and a bar that follow moving units, beside a loop that writes the same quads into one buffer;
/// and what it costs when 200 numbers begin to fly at once.
/// </summary>
public static class HudBench
{
    private const int Titles = 1000, Frames = 20, Rounds = 31, Blows = 200;
    /// <summary>
    /// Name, Icon and Bar are keys of the title styles that Prepare registers, and Run passes the
    /// same keys to the title items. Blow may also be 1, because number styles have a dictionary of
    /// their own.
    /// </summary>
    private const int Name = 1, Icon = 2, Bar = 3, Blow = 1;

    private static readonly Transform[] units = new Transform[Titles];
    private static readonly int[] titles = new int[Titles];
    private static float time;

    public static void Run()
    {
        using var host = new EngineHost(new HostOptions { Width = 720, Height = 1280, Offscreen = true });
        Time.TargetFrameRate = 0;
        // Must come before the first title: the titles use the styles, sprites and font that are
        // registered there.
        var camera = Prepare();
        for (var i = 0; i < Titles; i++)
        {
            units[i] = new GameObject("Unit").Transform;
            titles[i] = HUDUtility.RegisterTitle(units[i], 2, false, false);
            HUDUtility.AddTitleLine(titles[i], 1, 0, 0, 0, 0);
            HUDUtility.AddTitleLine(titles[i], 2, 0, 0, 0, 0);
            HUDUtility.AddTitleLineItem(titles[i], 1, Bar);
            HUDUtility.AddTitleLineItem(titles[i], 2, Icon);
            HUDUtility.AddTitleLineItem(titles[i], 2, Name);
            HUDUtility.AddTitleBlood(titles[i], Bar, 2, 1, 0.7f);
            HUDUtility.SetTitleItemInfo(titles[i], Icon, "", 3, 0, 0);
            HUDUtility.SetTitleItemInfo(titles[i], Name, $"Rider {i:000}", 0, 0, 0);
        }
        // Puts the units in place and runs one frame before anything is timed.
        Move();
        host.RunFrame();
        var plain = new PlainLoop(camera);
        // Each timed call covers 20 frames, so the milliseconds printed are for 20 frames too,
        // while the ratio is unaffected.
        Measure.Ratio($"{Titles} titles that move ({plain.Quads} quads)", () => Repeat(Update), () => Repeat(plain.Write), Rounds);
        Measure.Ratio($"{Titles} titles that stand", () => Repeat(() => HUDTitleRender.Instance.UpdateLogic(0)), () => Repeat(plain.Write), Rounds);
        Update();
        // The update just before isn't counted, so what the change from standing to moving may
        // allocate stays out of the sum.
        var before = GC.GetAllocatedBytesForCurrentThread();
        Repeat(Update);
        Console.WriteLine($"   allocated in {Frames} frames: {GC.GetAllocatedBytesForCurrentThread() - before} bytes");
        // The titles go before the numbers are measured, or their work would be part of both
        // frames compared. The units stay, since the numbers fly from them.
        foreach (var title in titles)
            HUDUtility.ReleaseTitle(title);
        host.RunFrame();
        MeasureBlows(host);
        HUDUtility.HudDestroy();
    }

    /// <summary>The usual frame is one in which the same numbers fly already.</summary>
    private static void MeasureBlows(EngineHost host)
    {
        var ratios = new double[Rounds];
        double usual = 0, first = 0;
        // Finishes what is still pending, so that the first round doesn't pay for it.
        Frame();
        for (var round = 0; round < Rounds; round++)
        {
            // The clock starts before the numbers are requested, so the first frame's time
            // includes the 200 calls as well as the drawing.
            var began = Time.RealTime;
            for (var n = 0; n < Blows; n++)
                HUDUtility.HudFloatText(units[n], Blow, $"-{100 + n}", false, false, 0, 0, 0, false);
            Frame();
            first = Time.RealTime - began;
            // With the first frame these make 11 frames of 1/30 s, about 0.37 s, well within the
            // duration of 1 that Prepare sets. The 40 frames afterwards bring the round to 1.7 s,
            // so the next one starts with none in flight.
            const int flying = 10;
            began = Time.RealTime;
            for (var i = 0; i < flying; i++)
                Frame();
            usual = (Time.RealTime - began) / flying;
            ratios[round] = first / usual;
            // Until they have gone.
            for (var i = 0; i < 40; i++)
                Frame();
        }
        Array.Sort(ratios);
        // The ratio is the median of all rounds, but the milliseconds are those of the last round,
        // so dividing them needn't give the ratio.
        Console.WriteLine($"{Blows} numbers that begin in one frame: {ratios[Rounds / 2]:0.00} times a frame in which they fly ({first * 1000:0.0} ms against {usual * 1000:0.0} ms)");

        void Frame()
        {
            host.RunFrame(1 / 30f);
            // Waits for the graphics card, so that the time holds the drawing and not just the
            // issuing of commands.
            Graphics.Gl.Finish();
        }
    }

    private static void Repeat(Action frame)
    {
        for (var i = 0; i < Frames; i++)
            frame();
    }

    private static void Move()
    {
        // Each call advances the shared clock, whichever way is being timed. Units stand in rows
        // of 40 and circle their place with a radius of 1, each at its own phase: unit 41 circles
        // around x = -19, z = 1.
        time += 0.016f;
        for (var i = 0; i < Titles; i++)
            units[i].Position = new Vector3(i % 40 - 20 + MathF.Sin(time + i), 0, i / 40 + MathF.Cos(time + i));
    }

    private static void Update()
    {
        Move();
        HUDTitleRender.Instance.UpdateLogic(0);
    }

    private static Camera Prepare()
    {
        // The shaders are compiled from the checkout's text, as no content is loaded that could
        // bring them.
        foreach (var shader in Directory.GetFiles($"{Checkout.Content}/hud", "*.glsl"))
            Shader.FromText(File.ReadAllText(shader));
        var camera = new GameObject("Camera") { Tag = "MainCamera" }.AddComponent<Camera>();
        camera.Transform.SetPositionAndRotation(new Vector3(0, 30, -30), Quaternion.Euler(40, 0, 0));
        new GameObject("GameApp").AddComponent<GameConfig>().worldCamera = camera;
        // Without content there is nothing to load.
        HUDTitleRender.Instance.OnEnterGame();
        HUDLineRender.Instance.OnEnterGame();

        // A minimal sprite catalogue in the text form that CAtlasMng reads: three sprites of 32 by
        // 32 and the one atlas, number 1, that they all name. The counts in the header match the
        // blocks that follow.
        var catalogue = new StringBuilder("Version:4\r\nSaveCount:0\r\nAllSprite:3\r\n");
        for (var i = 1; i <= 3; i++)
        {
            catalogue.Append($"Sprite:s{i}\r\nname:s{i}\r\nouter:0,0,32,32\r\ninner:8,8,24,24\r\nrotated:False\r\n");
            catalogue.Append($"paddingLeft:0\r\npaddingRight:0\r\npaddingTop:0\r\npaddingBottom:0\r\nAtlasName:a\r\nNameID:{i}\r\nAtlasID:1\r\n");
        }
        catalogue.Append("AllAtlas:1\r\nAtlas:a\r\nAtlasName:a\r\nTexName:a\r\nCoordinates:0\r\nPixelSize:1\r\ntexWidth:64\r\ntexHeight:64\r\nAtlasID:1\r\nShaderName:\r\nCanScale:False\r\n");
        var bytes = Encoding.UTF8.GetBytes(catalogue.ToString());
        var atlases = CAtlasMng.instance;
        atlases.SerializeToTxt(new SerializeText(SerializeType.read, bytes, bytes.Length));
        // Needs the sprites and atlases just read. After it the atlas gets a plain white texture
        // in place of a picture file.
        atlases.MakeSpriteAtlasID();
        atlases.GetAtlasByID(1)!.m_MainTex = Texture2D.White;
        var font = new GameObject("Font").AddComponent<UIFont>();
        (font.mDynamicFont, font.mDynamicFontSize) = (Font.Default, 30);
        atlases.Fonts[0] = font;

        var settings = HudSetting.Instance;
        settings.titleAttibuteDict[Name] = new HudTitleAttribute { titleType = Name, Style = HUDFontEffect.Shadow, m_fOffsetX = 1, m_fOffsetY = -1, clrLeftUp = Color.White };
        settings.titleAttibuteDict[Icon] = new HudTitleAttribute { titleType = Icon, bLockSize = true, Width = 32, Height = 32 };
        settings.titleAttibuteDict[Bar] = new HudTitleAttribute { titleType = Bar, Width = 100, Height = 12, alignType = HUDAlignType.align_center };
        settings.numberAttibuteDict[Blow] = new HudAnimAttibute
        {
            m_fDurationTime = 1,
            MoveCurveY = Curve.Linear(0, 0, 1, 100),
            AlphaCurve = Curve.Linear(0, 1, 1, 0),
            textAttr = new HudTitleAttribute { Style = HUDFontEffect.Outline, m_fOffsetX = 1, m_fOffsetY = 1, clrLeftUp = Color.White },
        };
        return camera;
    }

    /// <summary>What one would write without any of it: each unit's quads are known, and each frame puts them where the unit is.</summary>
    private sealed class PlainLoop
    {
        [StructLayout(LayoutKind.Sequential)]
        private struct Corner
        {
            public Vector3 Place;
            public Vector2 Offset, Uv;
            public Color32 Color;
        }

        private readonly Camera camera;
        private readonly Corner[] known, buffer;
        private readonly int perUnit;

        public PlainLoop(Camera camera)
        {
            this.camera = camera;
            // 9 letters with a shadow each, an icon, and a bar on its background.
            perUnit = (9 * 2 + 1 + 2) * 4;
            // 21 quads of 4 corners make 84 corners per unit, so 1,000 units have 84,000 corners
            // or 21,000 quads. The offsets are arbitrary but fixed, since only the writing is
            // timed.
            known = new Corner[Titles * perUnit];
            for (var i = 0; i < known.Length; i++)
                known[i] = new Corner { Offset = new Vector2(i % 7, i % 5), Uv = new Vector2(i % 3, i % 2), Color = Color.White };
            // A copy, not the same array: Write scales from the known offsets each time, so the
            // scale of one frame doesn't multiply into the next.
            buffer = [.. known];
        }

        public int Quads => known.Length / 4;

        public void Write()
        {
            // Moves the units here as Update does, so that both sides of the comparison bear that
            // cost.
            Move();
            var eye = camera.Transform.Position;
            for (var unit = 0; unit < Titles; unit++)
            {
                var place = units[unit].Position;
                place.y += 2;
                // The scale grows with the distance from the camera: 95 away gives 5.6, half as
                // far gives 2.8.
                var scale = Vector3.Distance(place, eye) / 95 * 5.6f;
                var from = known.AsSpan(unit * perUnit, perUnit);
                var to = buffer.AsSpan(unit * perUnit, perUnit);
                // Colours and texture coordinates stay as they are.
                for (var i = 0; i < from.Length; i++)
                {
                    to[i].Place = place;
                    to[i].Offset = from[i].Offset * scale;
                }
            }
        }
    }
}
