using System.Collections.Generic;
using System.Text;
using Brimhold.Engine;
using Brimhold.Toolkit.Script;
using Quarn.Runtime;

namespace Brimhold.Toolkit.Ui;

/// <summary>Writes the scripts' words for a key into the label of its object.</summary>
public class StaticLabel : Behaviour
{
    /// <summary>What the scripts answer for a key that they don't know.</summary>
    private const string Unknown = "n-i-l";

    private static readonly Dictionary<int, StaticLabel> HoldMap = [];

    static StaticLabel()
    {
        GameSession.Ended += ResetData;
        LocalizationTable.Reloaded.Add(static () =>
        {
            // The scripts may make or end labels while they answer.
            foreach (var label in new List<StaticLabel>(HoldMap.Values))
                label.OnLocalize();
        });
    }

    public string LanguageCode = "";

    private Text? _text;
    private RichText? _textMesh;

    private TextGraphic? Target => _text ? _text : _textMesh ? _textMesh : null;

    /// <summary>Forgets all labels, when the game returns to the login screen.</summary>
    public static void ResetData() => HoldMap.Clear();

    public static string GetRoute(Transform transform, string splitter)
    {
        var route = new StringBuilder(transform.Name);
        for (var above = transform.Parent; above; above = above.Parent)
            route.Insert(0, splitter).Insert(0, above.Name);
        return route.ToString();
    }

    /// <param name="value">An empty text changes nothing.</param>
    public void SetText(string? value)
    {
        if (!string.IsNullOrEmpty(value))
            Target?.text = value;
    }

    public string GetText() => Target?.text ?? "";

    /// <summary>Asks the scripts again. Happens by itself when the texts come in another language.</summary>
    public void OnLocalize()
    {
        if (LanguageCode.Length == 0 || Target is null)
            return;
        var words = LuaEventMgr.Instance.CallGetStrFunc((int)LuaEventDefine.LUA_GetLanguageStr, LanguageCode);
        if (words != Unknown)
            SetText(words);
        else
            EngineLog.Warn(LanguageCode + "配置表不存在!");
    }

    protected override void Awake()
    {
        HoldMap[InstanceId] = this;
        _text = GetComponent<Text>();
        if (!_text)
            _textMesh = GetComponent<RichText>();
        OnLocalize();
    }

    protected override void OnDestroy()
    {
        HoldMap.Remove(InstanceId);
        _text = null;
        _textMesh = null;
    }
}
