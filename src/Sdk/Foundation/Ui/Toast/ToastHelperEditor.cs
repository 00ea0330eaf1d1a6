/*
 * Builds a toast out of plain interface objects and takes it away when its time is up. ShowToast
 * first settles on a canvas, then creates the toast if none is left, and at last sets duration and
 * text and switches it on. The nested ToastBehaviour counts down and raises Dismissed, on which
 * the helper forgets the toast and removes the canvas if it made that itself. The helper's fields
 * therefore have to agree with what is still alive in the scene.
 */
using System;
using Brimhold.Engine;
using ORN.Base.Foundation.UI.Framework;
using ORN.Base.Foundation.UIHelper;
using ORN.Foundation.Log;

namespace ORN.Foundation.Wrappers.Helpers;

/// <summary>
/// Draws the message on the game's own interface, or on a canvas of its own where no interface is to be seen. There is one toast:
/// another message takes the place of the one before and stays its full time.
/// </summary>
public sealed class ToastHelperEditor : IToastHelper
{
    private const string TAG = "ToastHelperEditor";

    /// <summary>How much the toast darkens the screen.</summary>
    private const float Transparency = 0.3f;

    private const float Duration = 2;

    /// <summary>
    /// Tells whether the canvas was made here. Only such a canvas may be destroyed; one that was
    /// found belongs to the game.
    /// </summary>
    private bool canvasCreated;
    private Canvas? canvas;
    private ToastBehaviour? toast;
    /// <summary>
    /// Kept after the first successful load, so later toasts share it.
    /// </summary>
    private Font? textFont;

    public void ShowToast(string message)
    {
        // Has to come before the test of the toast, since a change of canvas drops the old toast
        // and a new one must then be built.
        FindOrCreateCanvas();
        if (!toast)
        {
            toast = CreateToast(canvas!);
            toast.Dismissed += OnToastDismissed;
            UILayers.Stretch((RectTransform)toast.Transform);
        }
        // The duration goes first: setting the message restarts the countdown from whatever
        // duration holds at that moment.
        toast.Duration = Duration;
        toast.Message = message;
        // A new toast is created inactive, so it appears only once its text is in place.
        toast.GameObject.SetActive(true);
        EngineLog.Write("<color=#ff0000>[Toast]:</color>" + message);
    }

    /// <summary>A part of a screen is too small for it, and what is hidden shows nothing.</summary>
    private static bool CanCarry(Canvas? canvas) =>
        canvas is { IsDestroyed: false, IsActiveAndEnabled: true, IsRoot: true, RenderMode: not CanvasMode.World };

    private void FindOrCreateCanvas()
    {
        UniformLogger.Debug(TAG, "FindOrCreateCanvas");
        // A canvas that still serves is kept, and the toast on it with its remaining state. A null
        // canvas fails the pattern and goes on to the search.
        if (CanCarry(canvas))
            return;
        // Removing the toast this way doesn't raise Dismissed, so the fields are reset by hand
        // below.
        if (toast)
            EngineObject.DestroyNow(toast.GameObject);
        if (canvasCreated && canvas)
            EngineObject.Destroy(canvas.GameObject);
        toast = null;
        // Only a canvas in the UI layer that isn't kept by the scene manager is borrowed. Without
        // a match the result is null, and an own canvas is made.
        canvas = Array.Find(GameObject.FindAll<Canvas>(), found => CanCarry(found) && found.GameObject.Layer == Layers.UI && !SceneManager.IsKept(found.GameObject));
        canvasCreated = !canvas;
        if (canvasCreated)
            canvas = CreateCanvas();
    }

    private static Canvas CreateCanvas()
    {
        var made = new GameObject("vexa_ui_canvas", typeof(RectTransform), typeof(Canvas), typeof(CanvasScaler), typeof(GraphicRaycaster)) { Layer = Layers.UI };
        made.GetComponent<Canvas>()!.RenderMode = CanvasMode.Overlay;
        made.GetComponent<CanvasScaler>()!.ScaleMode = ScaleMode.ConstantPixels;
        return made.GetComponent<Canvas>()!;
    }

    private ToastBehaviour CreateToast(Canvas on)
    {
        // Touches go through the shade, and only the box itself stops them.
        var root = Add("vexa_toast_panel", new Color(0, 0, 0, Transparency), on.Transform, stopsTouches: false);
        var region = Add("vexa_toast_region", Color.Clear, root.Transform, stopsTouches: false);
        // The region covers the middle 70 percent each way: on a canvas of 1000 by 600 it is 700
        // by 420. With position and size delta at zero, its edges lie exactly on the anchors, and
        // the box sits at its lower centre.
        var place = (RectTransform)region.Transform;
        place.AnchorMin = new Vector2(0.15f, 0.15f);
        place.AnchorMax = new Vector2(0.85f, 0.85f);
        place.AnchoredPosition = place.SizeDelta = default;
        GameObjectComponentHelper.AddVerticalLayoutGroup(region, default, TextAnchor.LowerCenter, 0, true, true, false, false);
        var box = Add("vexa_toast_bg", new Color(1, 1, 1, 0.8f), region.Transform, stopsTouches: true);
        GameObjectComponentHelper.AddHorizontalLayoutGroup(box, new Padding(20, 20, 20, 20), TextAnchor.MiddleCenter, 0, true, true, false, false);
        AddText(box.Transform);
        root.SetActive(false);
        return root.AddComponent<ToastBehaviour>();
    }

    private static GameObject Add(string name, Color color, Transform parent, bool stopsTouches)
    {
        var made = GameObjectComponentHelper.CreatePanel(name, color);
        made.GetComponent<Image>()!.RaycastTarget = stopsTouches;
        made.Transform.SetParent(parent, false);
        made.Transform.LocalScale = Vector3.One;
        return made;
    }

    private void AddText(Transform parent)
    {
        var made = new GameObject("vexa_toast_message", typeof(RectTransform)) { Layer = Layers.UI };
        made.Transform.SetParent(parent, false);
        var text = made.AddComponent<Text>();
        try
        {
            // If loading throws, the field stays null and the next toast that is built tries
            // again; this one goes on without the font being set.
            text.Font = textFont ??= BuiltIn.Load<Font>(Font.BuiltInName);
        }
        catch (Exception e)
        {
            UniformLogger.Error(TAG, "CreateText set font error : " + e.Message, e);
        }
        text.FontSize = 30;
        text.Color = Color.Black;
        text.Alignment = TextAnchor.MiddleCenter;
        text.BestFit = false;
    }

    private void OnToastDismissed()
    {
        UniformLogger.Debug(TAG, "OnToastDismissed");
        if (canvasCreated)
        {
            UniformLogger.Debug(TAG, "OnToastDismissed Destroy canvas");
            if (canvas)
                EngineObject.Destroy(canvas.GameObject);
            // A borrowed canvas stays in the field instead, and the next message checks whether it
            // still serves.
            canvas = null;
        }
        toast = null;
    }

    /// <summary>Counts the time in fixed steps, which go on in menus and while loading.</summary>
    public sealed class ToastBehaviour : Behaviour
    {
        private float timer = 2;

        public event Action? Dismissed;

        public float Duration { get; set; } = 2;

        public string Message
        {
            get => GetComponentInChildren<Text>(true)?.text ?? "";
            set
            {
                timer = Duration;
                // The argument true includes inactive objects; the first message is set while the
                // toast is still switched off.
                if (GetComponentInChildren<Text>(true) is { } text)
                    text.text = value;
            }
        }

        protected override void FixedUpdate()
        {
            // With a step of 0.02 and a duration of 2 this takes about a hundred steps. A new
            // message in between sets the timer back to the full duration.
            timer -= Time.FixedStep;
            if (timer >= 0)
                return;
            UniformLogger.Debug("ToastBehaviour", "FixedUpdate destroy ");
            Destroy(GameObject);
            Dismissed?.Invoke();
        }
    }
}
