/*
 * Builds one screen as a hidden template, then times two actions on a single canvas in a host
 * without graphics. One shown copy stands on the canvas throughout, and the first action runs a
 * frame over it. The second copies the template once more, shows it, updates the canvases and
 * destroys the copy. The sprite service must be bound while the elements live, and it is taken out
 * of the shared repository at the end.
 */
using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Ui;
using Quarn.Modular.Ioc;
using Quarn.Modular.UI;

namespace Brimhold.Bench;

/// <summary>A screen of 500 elements of the game's own kinds: a frame in which nothing changes, against building the screen.</summary>
public static class ScreenBench
{
    /// <summary>
    /// Makes 500 elements, as a row has five: its own image, a dynamic image, a circle and two
    /// texts.
    /// </summary>
    private const int Rows = 100;

    public static void Run()
    {
        using var host = new EngineHost(new HostOptions { Graphics = false });
        IoCRepository.Instance.Bind<ISpriteService>(new Pictures());
        var canvas = new GameObject("Canvas", typeof(RectTransform), typeof(Canvas), typeof(CanvasScaler));
        canvas.AddComponent<UIRoot>();
        var template = MakeScreen();
        EngineObject.Copy(template, canvas.Transform).SetActive(true);

        Measure.Ratio("a frame of a standing screen of 500 elements, against building and closing such a screen", () => host.RunFrame(0.01f), () =>
        {
            var screen = EngineObject.Copy(template, canvas.Transform);
            screen.SetActive(true);
            // Does the canvas work inside the timed action; without it the copy would be gone
            // before a frame had come to it.
            Canvas.ForceUpdate();
            EngineObject.DestroyNow(screen);
        }, 41);
        IoCRepository.Instance.UnBind<ISpriteService>();
    }

    private static GameObject MakeScreen()
    {
        var screen = new GameObject("Screen", typeof(RectTransform));
        // The template stays hidden and off the canvas, so only its copies, which are switched on
        // one by one, count in the frames.
        screen.SetActive(false);
        for (var i = 0; i < Rows; i++)
        {
            var row = Add<Image>(screen, i % 4 * 180 - 270, i / 4 * 50 - 600, 170, 44).GameObject;
            row.AddComponent<UINode>();
            Add<UIDynamicImage>(row, -65, 0, 30, 30).CurrentSprite = "Sign";
            Add<CircleImage>(row, 70, 0, 20, 20);
            Add<LocalizationText>(row, 0, 8, 90, 20).text = $"Castle {i}";
            Add<LocalizationText>(row, 0, -10, 90, 16).text = "Level 12";
        }
        return screen;
    }

    private static T Add<T>(GameObject parent, float x, float y, float width, float height) where T : Component
    {
        var rect = (RectTransform)new GameObject(typeof(T).Name, typeof(RectTransform)).Transform;
        rect.SetParent(parent.Transform, false);
        (rect.AnchoredPosition, rect.SizeDelta) = (new Vector2(x, y), new Vector2(width, height));
        return rect.GameObject.AddComponent<T>();
    }

    /// <summary>Has every picture at once, so that only the elements are measured.</summary>
    private sealed class Pictures : ISpriteService
    {
        private readonly Texture2D texture = new(8, 8) { Name = "Sign" };

        public Pictures() => DefaultSprite = Sprite.Create(texture, new Rect(0, 0, 8, 8), default);

        public Sprite? DefaultSprite { get; }

        public Texture2D? DefaultTexture => texture;

        /// <summary>
        /// Calls back before it returns, whatever the name and whether or not the caller asked for
        /// an asynchronous load.
        /// </summary>
        public void LoadSprite(string name, bool bAsync, Action<string, Sprite?> callBack) => callBack(name, DefaultSprite);

        public void ReleaseSprite(string name, Action<string, Sprite?> callBack)
        {
        }

        public void LoadTexture(string name, bool bAsync, Action<string, Texture2D?> callBack) => callBack(name, texture);

        public void ReleaseTexture(string name, Action<string, Texture2D?> callBack)
        {
        }
    }
}
