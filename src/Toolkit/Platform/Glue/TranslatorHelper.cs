using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Sdk.Services;
using Brimhold.Toolkit.Script;
using Brimhold.Toolkit.Settings;
using ORN.Modules.Translation.VO;
using Quarn.Runtime;

namespace Plateform;

/// <summary>Has texts translated for the game. Scripts ask through <see cref="PlateformInterface.TranslatorText"/>.</summary>
public class TranslatorHelper : TSingleton<TranslatorHelper>
{
    private ORNTranslator? translator;

    private ORNTranslator Translator => translator ??= KungfuInstance.Get().GetPreparedTranslator();

    /// <summary>Answers with event 23 under the same number; a text that can't be translated comes back as it is.</summary>
    public void TranslateText(short seqId, string text, string targetLanguage)
    {
        // The next player's scripts count their texts from the beginning, and must not take this one for theirs.
        var asking = IGameRoot.Running;
        TranslateText(null, targetLanguage, new ORNTranslationSource(text), set =>
        {
            var translated = set.GetByIndex(0)?.GetText();
            if (string.IsNullOrEmpty(translated))
                Tell(text, true);
            else
                Tell(translated, false);
        }, (_, _) => Tell(text, true));

        void Tell(string answer, bool hasFailed) =>
            asking?.RunInMainThread(() => LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_HttpDownLoad, seqId, answer, hasFailed));
    }

    /// <param name="sourceLanguage">null lets the service find out.</param>
    [HiddenFromScripts]
    public void TranslateText(string? sourceLanguage, string targetLanguage, ORNTranslationSource source, ORNTranslateSuccessDelegate? onSuccess, ORNTranslateFailDelegate? onFail)
    {
        SetLanguages(sourceLanguage, targetLanguage);
        Translator.TranslateText(source, onSuccess, onFail);
    }

    /// <inheritdoc cref="TranslateText(string, string, ORNTranslationSource, ORNTranslateSuccessDelegate, ORNTranslateFailDelegate)"/>
    [HiddenFromScripts]
    public void TranslateNamedTexts(string? sourceLanguage, string targetLanguage, List<ORNTranslationNamedSource> namedSources,
        ORNTranslateSuccessDelegate? onSuccess, ORNTranslateFailDelegate? onFail)
    {
        SetLanguages(sourceLanguage, targetLanguage);
        Translator.TranslateNamedTexts(namedSources, onSuccess, onFail);
    }

    protected override void OnDispose()
    {
        base.OnDispose();
        Log.Info("TranslatorHelper OnDispose");
        translator = null;
    }

    private void SetLanguages(string? source, string target)
    {
        Translator.SetSourceLanguage(source);
        Translator.SetTargetLanguage(target);
    }
}
