/*
 * Fills a text component once, on Awake, and plays a sound at each OnEnable. Both values come
 * through Ask, which looks up the codeName row in the scripts' table.
 */
using System;
using System.Globalization;
using Brimhold.Engine;
using Brimhold.Toolkit.Script;

namespace Brimhold.Game.Cutscene;

public enum PlotTextEnum
{
    PlotContent = 0,
    HeroName = 1,
}

/// <summary>A text in a plot's speech bubble: says what the scripts' table of bubbles has under its name, and has it spoken whenever it shows.</summary>
public class PlotTalk : Behaviour
{
    private const string Bubbles = "PlotBubbleTable";

    public string codeName = "";
    public PlotTextEnum type;

    private TextGraphic? _text;

    public bool IsValid() => !string.IsNullOrEmpty(codeName) && _text;

    public void SetText(string? str)
    {
        // An empty answer leaves the text that is already there.
        if (!string.IsNullOrEmpty(str) && _text)
            _text.text = str;
    }

    public void PlayAudio(int audio) => LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_CallAudio, audio);

    protected override void Awake()
    {
        _text = GetComponent<TextGraphic>();
        if (IsValid())
            SetText(Ask(type == PlotTextEnum.HeroName ? "CharacterName" : "TxtContent") as string);
    }

    protected override void OnEnable()
    {
        // Only the content text speaks, so a hero name shown beside it adds no second sound.
        if (type != PlotTextEnum.PlotContent || string.IsNullOrEmpty(codeName) || Ask("Sound") is not { } sound)
            return;
        // The scripts may give a number or a string. Both are read as invariant text and lose
        // their fraction: 12.7 plays 12.
        if (double.TryParse(Convert.ToString(sound, CultureInfo.InvariantCulture), CultureInfo.InvariantCulture, out var number))
            PlayAudio((int)number);
    }

    protected override void OnDestroy() => _text = null;

    /// <summary>
    /// No result, an empty one and a null first value all give null.
    /// </summary>
    private object? Ask(string column) =>
        LuaEventMgr.Instance.InvokeFunc((int)LuaEventDefine.LUA_GetTableAttValue, Bubbles, codeName, column) is [var first, ..] ? first : null;
}
