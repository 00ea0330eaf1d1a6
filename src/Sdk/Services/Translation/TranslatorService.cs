using System;
using System.Collections.Generic;
using System.Globalization;
using System.Linq;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.Extensions;
using ORN.Base.Foundation.ORNObject;
using ORN.Core;
using ORN.Core.Components;
using ORN.Core.Components.Service;
using ORN.Core.Components.Service.Refactor;
using ORN.Core.Error;
using ORN.Foundation.Log;
using ORN.Modules.Translation.VO;

namespace Brimhold.Sdk.Services;

/// <summary>Asks the publisher's translation service. Each request is on its own.</summary>
public sealed class TranslatorService
{
    private const string TAG = "ORNTranslatorService";
    private const int NotSetUp = 403;

    private static readonly BaseErrorCodeAdaptor codes = new("250101", "250102", "250102", "250102", "250103", "250103", "250105");

    public void TranslateText(string gameId, string? sourceLanguage, string? targetLanguage, ORNTranslationSource source, int count,
        ORNTranslateSuccessDelegate success, ORNTranslateFailDelegate fail) =>
        TranslateTexts(gameId, sourceLanguage, targetLanguage, [source], count, success, fail);

    public void TranslateTexts(string gameId, string? sourceLanguage, string? targetLanguage, List<ORNTranslationSource> list, int count,
        ORNTranslateSuccessDelegate success, ORNTranslateFailDelegate fail)
    {
        var texts = new JArray(list.Select(source => source.GetText())).ToString(Formatting.Indented);
        Request(gameId, sourceLanguage, targetLanguage, count, texts, response =>
        {
            LinkResponseDataFormatListener<ORNTranslationSet>.OnFormatArrayData read = data =>
            {
                var set = new ORNTranslationSet(ORNTranslationType.Normal, sourceLanguage, list, targetLanguage);
                set.SetList([.. data.Select(item => ReadEntry(item.JToken))]);
                return set;
            };
            new LinkResponseDataFormatListener<ORNTranslationSet>(response, codes).Callback(read, success.Invoke, error => fail(error, list), Refuse(list, fail));
        });
    }

    public void TranslateNamedTexts(string gameId, string? sourceLanguage, string? targetLanguage, List<ORNTranslationNamedSource> list, int count,
        ORNTranslateSuccessDelegate success, ORNTranslateFailDelegate fail)
    {
        List<ORNTranslationSource> sources = [.. list];
        var texts = new JArray(list.Select(source => new JObject { [source.GetName()] = source.GetText() })).ToString(Formatting.None);
        Request(gameId, sourceLanguage, targetLanguage, count, texts, response =>
        {
            LinkResponseDataFormatListener<ORNTranslationSet>.OnFormatStringData read = data =>
            {
                var set = new ORNTranslationSet(ORNTranslationType.Name, sourceLanguage, sources, targetLanguage);
                set.SetMap(ORNJObjectUnsafe.Parse(data ?? "").Properties().ToDictionary(entry => entry.Name, entry => ReadEntry(entry.Value)));
                return set;
            };
            new LinkResponseDataFormatListener<ORNTranslationSet>(response, codes).Callback(read, success.Invoke, error => fail(error, sources), Refuse(sources, fail));
        });
    }

    private static void Request(string gameId, string? sourceLanguage, string? targetLanguage, int count, string texts, LinkServiceResponseCallback answer) =>
        // The service itself decides what it does for a player whom it doesn't know.
        ComponentManager.SessionCmpt().RequestSSOTokenForWeb("ORNSDK_TRANSLATOR", (_, token) =>
            ComponentManager.ServiceCmpt().CreateServiceBuilder(ServiceModuleType.Translator).SetPath("/common/translation/get").SetMethod("POST")
                .SetQuery(GeneratePostQueries(token, gameId, sourceLanguage, targetLanguage, count)).SetBody(new() { ["texts"] = texts }).Build().Request(answer));

    private static Dictionary<string, string?> GeneratePostQueries(string? token, string gameId, string? sourceLanguage, string? targetLanguage, int retries)
    {
        var queries = new Dictionary<string, string?>
        {
            ["version"] = "3",
            ["game_id"] = gameId,
            ["target"] = targetLanguage,
            ["retries"] = retries.ToString(CultureInfo.InvariantCulture),
            ["sso_token"] = token,
        };
        if (!string.IsNullOrEmpty(sourceLanguage))
            queries["source"] = sourceLanguage;
        // The service counts thousands of seconds.
        queries["timestamp"] = (ORNSDKContext.GetNowTimeStamp() / 1000).ToString(CultureInfo.InvariantCulture);
        return queries;
    }

    private static Dictionary<string, string?> ReadEntry(JToken? item) => item is JObject entry
        ? new() { ["t"] = entry.GetValueSafe<string>("t", null), ["l"] = entry.GetValueSafe<string>("l", null), ["p"] = entry.GetValueSafe<string>("p", null) }
        : throw new FormatException("A translation is no object");

    private static LinkResponseDataFormatListener<ORNTranslationSet>.OnBusinessError Refuse(List<ORNTranslationSource> list, ORNTranslateFailDelegate fail) => (error, errorBase, errorCode, _) =>
    {
        if (errorCode == NotSetUp)
        {
            UniformLogger.Error(TAG, "The Apollo system is not set up with the necessary configuration, please check! Configuration number [87].");
            error = ORNError.Error("250104", "please check Apollo system configuration.[87]", errorBase);
        }
        fail(error, list);
    };
}
