using System;
using Brimhold.Engine;
using ORN.Core.Components;
using ORN.Modules.I18N.Extended;

namespace Brimhold.Sdk.Native;

/// <summary>
/// What a store shows before a purchase: the item, its price, and the choice to buy it or not. Below, testers choose how the store is to
/// answer.
/// </summary>
public sealed class SampleStoreSheet : PhoneSheet
{
    private static readonly (SampleStoreAnswer How, string Words)[] answers =
    [
        (SampleStoreAnswer.AtOnce, "at once"),
        (SampleStoreAnswer.Late, "late"),
        (SampleStoreAnswer.Twice, "twice"),
        (SampleStoreAnswer.Never, "never"),
        (SampleStoreAnswer.Refused, "with a failure"),
        (SampleStoreAnswer.AnothersPurchase, "with another player's purchase"),
        (SampleStoreAnswer.PaidLater, "that the payment takes a while"),
        (SampleStoreAnswer.ProductMissing, "that it no longer sells this"),
    ];

    private static readonly ORNI18NHelper texts = new();

    private Action<bool, SampleStoreAnswer>? decide;
    private int answer;

    /// <summary>
    /// The player's language by its code, such as <c>th</c>. Unless the game hands it down, it is that of the platform's panels, which only know
    /// the languages that have an edition of the game.
    /// </summary>
    public static Func<string> Language { get; set; } = () => ComponentManager.I18NCmpt().CurrentLanguage() ?? "";

    /// <inheritdoc cref="SampleStore.AskPlayer"/>
    public static Action Show(NativeProduct product, Action<bool, SampleStoreAnswer> decide)
    {
        if (Open<SampleStoreSheet>("ORNSDK/Store/SampleStoreSheet") is not { } sheet)
        {
            decide(false, SampleStoreAnswer.AtOnce);
            return () => { };
        }
        sheet.Fill(product, decide);
        return sheet.Refuse;
    }

    private protected override void Refuse() => Decide(false);

    private void Fill(NativeProduct product, Action<bool, SampleStoreAnswer> decide)
    {
        this.decide = decide;
        SetText("Title", Translated($"Store_{product.Id}", product.Title));
        SetText("Price", product.Price);
        SetText("About", Translated($"Store_{product.Id}_About", product.Description));
        SetText("Buy.Label", Translated(product.IsSubscription ? "Subscription" : "Buy", "Buy"));
        SetText("Cancel.Label", Translated("Common_Prompt_Action_Cancel", "Cancel"));
        ShowAnswer();
        var buy = Parts["Buy"].GetComponent<Button>()!;
        buy.Select(); // The enter key confirms.
        OnTouch("Buy", () => Decide(true));
        OnTouch("Cancel", Refuse);
        OnTouch("Answer", () =>
        {
            answer = (answer + 1) % answers.Length;
            ShowAnswer();
            buy.Select();
        });
    }

    private void Decide(bool pays)
    {
        if (decide is not { } tell)
            return;
        decide = null;
        Leave();
        tell(pays, answers[answer].How);
    }

    private static string Translated(string key, string english) =>
        texts.GetLocalStringsByLanguageCode(Language())?.GetValue<string>(key, null) is { Length: > 0 } text ? text : english;

    private void ShowAnswer()
    {
        var (how, words) = answers[answer];
        SetText("Answer.Label", Translated($"Store_Answer_{how}", $"No real money. The store answers {words}") + "  ›");
    }

    private void SetText(string part, string text) => Parts[part].GetComponent<Text>()!.text = text;

    private void OnTouch(string part, Action action) => Parts[part].GetComponent<Button>()!.Clicked.Add(action);
}
