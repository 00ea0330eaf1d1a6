using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Script;

namespace Brimhold.Toolkit.Ui;

/// <summary>Keeps a text field short, where a wide character counts twice.</summary>
public class CheckInputLength : Behaviour
{
    /// <summary>Which characters count once.</summary>
    public enum SplitType
    {
        /// <summary>Those of ASCII, but for the question mark.</summary>
        ASCII = 0,
        /// <summary>Those that take one byte in the system's encoding.</summary>
        GB = 1,
        /// <summary>Latin letters, with accents too.</summary>
        Unicode = 2,
        /// <summary>Those of ASCII.</summary>
        UTF8 = 3,
    }

    private static int m_characterCount;

    /// <summary>The one on the object unless set.</summary>
    public InputField? input;

    public int CharacterLimit = 10;
    public SplitType m_SplitType = SplitType.Unicode;

    /// <summary>What the player is told when the text gets too long.</summary>
    public string strTip = "";

    private bool m_bInputSucceed = true;

    /// <summary>What the latest check of any field has counted.</summary>
    public static int CharacterCount => m_characterCount;

    /// <inheritdoc cref="CheckInput(string, int, out string, SplitType)"/>
    public static bool CheckInput(string? str, int nLimitNum, out string outText) => CheckInput(str, nLimitNum, out outText, SplitType.Unicode);

    /// <param name="outText">As much of the text as the limit allows.</param>
    /// <returns>Whether that is all of it.</returns>
    public static bool CheckInput(string? str, int nLimitNum, out string outText, SplitType checkType)
    {
        outText = "";
        if (checkType is < SplitType.ASCII or > SplitType.UTF8)
            return false;
        m_characterCount = 0;
        str ??= "";
        for (var i = 0; i < str.Length; i++)
        {
            var weight = IsNarrow(str[i], checkType) ? 1 : 2;
            m_characterCount += weight;
            if (m_characterCount <= nLimitNum)
                continue;
            if (checkType == SplitType.Unicode)
                m_characterCount -= weight;
            // Half a character of two units would show as a box.
            outText = str[..(i > 0 && char.IsSurrogatePair(str[i - 1], str[i]) ? i - 1 : i)];
            return false;
        }
        outText = str;
        return true;
    }

    public void Check() => AutoCheckInput();

    /// <summary>Cuts the field's text if it is too long, and has the scripts say so once.</summary>
    /// <returns>Whether the text could stay.</returns>
    public bool AutoCheckInput()
    {
        if (!input)
            return true;
        var succeeds = CheckInput(input.text, CharacterLimit, out var text, m_SplitType);
        if (!succeeds && m_bInputSucceed && strTip.Length > 0)
            ScriptLuaModule.LuaModule?.Function<Action<string>>("ShowToast")?.Invoke(strTip);
        m_bInputSucceed = succeeds;
        input.SetSilently(text);
        return succeeds;
    }

    public void SetTip(string? tip) => strTip = tip ?? "";

    protected override void Awake()
    {
        if (!input)
            input = GetComponent<InputField>();
    }

    private static bool IsNarrow(char c, SplitType type) => type switch
    {
        SplitType.ASCII => c < 0x80 && c != '?',
        SplitType.Unicode => c <= 0xFF,
        // The system's encoding is UTF-8 as well.
        _ => c < 0x80,
    };
}
