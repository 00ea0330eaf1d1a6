/*
 * Tries the battle entries by hand: Start logs one sum and builds two buttons that log a sum and a
 * difference, while FixedUpdate hands the engine the time.
 */
using System;
using Brimhold.Engine;

namespace Brimhold.Game.Battle;

/// <summary>Shows the developers of the engine that decides fights that it answers, and keeps it running.</summary>
public class BattleDemo : Behaviour
{
    public long battleFieldID;
    public Text? showText;

    public void CreateBattle()
    {
    }

    public void DestroyBattle()
    {
    }

    protected override void Start()
    {
        EngineLog.Write($"sum={BattlePlugin_PInvoke.Add(100, 200)}");
        var canvas = new GameObject("Buttons", typeof(RectTransform), typeof(Canvas), typeof(GraphicRaycaster)).Transform;
        canvas.SetParent(Transform, false);
        // Logs 300, a plain sum in spite of the text before it; the second button logs 2000 - 1000
        // = 1000.
        AddButton(canvas, "Test", 200, static () => EngineLog.Write($"battleFieldID ={BattlePlugin_PInvoke.Add(100, 200)}"));
        AddButton(canvas, "Test2", 300, static () => EngineLog.Write($"battleFieldID 2 ={BattlePlugin_PInvoke.Sub(2000, 1000)}"));
    }

    /// <summary>
    /// Milliseconds since the Unix epoch, in UTC.
    /// </summary>
    protected override void FixedUpdate() => BattlePlugin_PInvoke.Update(DateTimeOffset.UtcNow.ToUnixTimeMilliseconds());

    private static void AddButton(Transform canvas, string label, float x, Action clicked)
    {
        var button = new GameObject(label, typeof(RectTransform), typeof(Image), typeof(Button));
        var rect = (RectTransform)button.Transform;
        rect.SetParent(canvas, false);
        // Anchors and pivot at the top left corner make x count to the right and negative y
        // downwards. The buttons, 100 wide, thus cover 200 to 300 and 300 to 400, side by side.
        rect.AnchorMin = rect.AnchorMax = rect.Pivot = new Vector2(0, 1);
        (rect.AnchoredPosition, rect.SizeDelta) = (new Vector2(x, -100), new Vector2(100, 50));
        button.GetComponent<Button>()!.Clicked.Add(clicked);
        var text = new GameObject("Label", typeof(RectTransform)).AddComponent<Text>();
        text.Transform.SetParent(rect, false);
        (text.text, text.Color) = (label, Color.Black);
    }
}
