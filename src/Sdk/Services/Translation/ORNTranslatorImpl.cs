using System.Collections.Generic;
using ORN.Core.Components.Module;
using ORN.Core.Error;
using ORN.Modules.Translation.VO;

namespace Brimhold.Sdk.Services;

public delegate void ORNTranslateSuccessDelegate(ORNTranslationSet translationSet);

/// <param name="list">What was to be translated.</param>
public delegate void ORNTranslateFailDelegate(ORNError error, List<ORNTranslationSource> list);

/// <summary>Has texts translated. The languages stay set for all later requests.</summary>
public interface ORNTranslator
{
    /// <param name="language">null or empty lets the service find out.</param>
    void SetSourceLanguage(string? language);
    void SetTargetLanguage(string? language);
    void TranslateText(ORNTranslationSource source, ORNTranslateSuccessDelegate? success, ORNTranslateFailDelegate? fail);
    void TranslateNamedTexts(List<ORNTranslationNamedSource> list, ORNTranslateSuccessDelegate? success, ORNTranslateFailDelegate? fail);
}

/// <inheritdoc/>
public class ORNTranslatorImpl : AbstractModuleBase, ORNTranslator
{
    private const string TAG = "ORNTranslator";

    private readonly TranslatorService translatorService = new();
    private string? sourceLanguage, targetLanguage;

    public override void Destroy()
    {
    }

    public virtual void SetSourceLanguage(string? language) => sourceLanguage = language;
    public virtual void SetTargetLanguage(string? language) => targetLanguage = language;

    public virtual void TranslateText(ORNTranslationSource source, ORNTranslateSuccessDelegate? success, ORNTranslateFailDelegate? fail) =>
        TranslateTextWithCount(source, 0, success, fail);

    public virtual void TranslateNamedTexts(List<ORNTranslationNamedSource> list, ORNTranslateSuccessDelegate? success, ORNTranslateFailDelegate? fail) =>
        RefreshTranslateNamedTextsWithCount(list, 0, success, fail);

    /// <param name="retries">How often the player has asked for another translation of this text.</param>
    public void TranslateTextWithCount(ORNTranslationSource source, int retries, ORNTranslateSuccessDelegate? success, ORNTranslateFailDelegate? fail) =>
        translatorService.TranslateText(Configuration.GameId, sourceLanguage, targetLanguage, source, retries, Guard(success), Guard(fail));

    /// <inheritdoc cref="TranslateTextWithCount"/>
    public virtual void RefreshTranslateNamedTextsWithCount(List<ORNTranslationNamedSource> list, int count, ORNTranslateSuccessDelegate? success, ORNTranslateFailDelegate? fail) =>
        translatorService.TranslateNamedTexts(Configuration.GameId, sourceLanguage, targetLanguage, list, count, Guard(success), Guard(fail));

    private static ORNTranslateSuccessDelegate Guard(ORNTranslateSuccessDelegate? success) => set => GameCallback.Run(TAG, () => success?.Invoke(set));

    private static ORNTranslateFailDelegate Guard(ORNTranslateFailDelegate? fail) => (error, list) => GameCallback.Tell(TAG, error, () => fail?.Invoke(error, list));
}
