using System;
using System.Collections.Generic;
using Brimhold.Engine;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components;

namespace Brimhold.Sdk.Native;

/// <summary>
/// What a store shows before a purchase: the item, its price, and the choice to buy it or not. Below, testers choose how the store is to
/// answer. It moves by real time, since the game's may stand still.
/// </summary>
public sealed class SampleStoreSheet : Behaviour
{
    private const string Template = "ORNSDK/Store/SampleStoreSheet";
    private const float ComeIn = 0.22f, GoAway = 0.16f;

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

    private readonly Dictionary<string, RectTransform> parts = [];
    private Action<bool, SampleStoreAnswer>? decide;
    private double since;
    private int answer;
    private bool isLeaving;
    private SheetBackKey? backKey;

    /// <inheritdoc cref="SampleStore.AskPlayer"/>
    public static Action Show(NativeProduct product, Action<bool, SampleStoreAnswer> decide)
    {
        if (BuiltIn.Load<GameObject>(Template) is not { } template)
        {
            EngineLog.Error("The sample store has no sheet to ask the player with");
            decide(false, SampleStoreAnswer.AtOnce);
            return () => { };
        }
        var made = EngineObject.Copy(template);
        SceneManager.KeepAcrossScenes(made);
        var sheet = made.AddComponent<SampleStoreSheet>();
        sheet.Fill(product, decide);
        return () => sheet.Decide(false);
    }

    /// <summary>On a wide screen the words would be as small as its height is.</summary>
    protected override void Awake()
    {
        var scaler = GetComponent<CanvasScaler>()!;
        if (Screen.Width > Screen.Height)
            scaler.ReferenceSize = new Vector2(scaler.ReferenceSize.y, scaler.ReferenceSize.x);
    }

    protected override void Update()
    {
        var age = (float)(Time.UnscaledTime - since);
        var shown = isLeaving ? 1 - Maths.Clamp01(age / GoAway) : Maths.Clamp01(age / ComeIn);
        Place(1 - (1 - shown) * (1 - shown) * (1 - shown));
        if (isLeaving && age >= GoAway)
            Destroy(GameObject);
    }

    /// <summary>The game ends, or the window closes: that is a no.</summary>
    protected override void OnDestroy() => Decide(false);

    private void Fill(NativeProduct product, Action<bool, SampleStoreAnswer> decide)
    {
        this.decide = decide;
        foreach (var part in GetComponentsInChildren<RectTransform>(true))
            parts[part.Name == "Label" ? part.Parent!.Name + ".Label" : part.Name] = part;
        SetText("Title", product.Title);
        SetText("Price", product.Price);
        SetText("About", product.Description);
        SetText("Buy.Label", ComponentManager.I18NCmpt().GetString(product.IsSubscription ? "Subscription" : "Buy") ?? "Buy");
        SetText("Cancel.Label", ComponentManager.I18NCmpt().GetString("Common_Prompt_Action_Cancel") ?? "Cancel");
        ShowAnswer();
        OnTouch("Buy", () => Decide(true));
        OnTouch("Cancel", () => Decide(false));
        OnTouch("Shade", () => Decide(false));
        OnTouch("Answer", () =>
        {
            answer = (answer + 1) % answers.Length;
            ShowAnswer();
        });
        UIStackManager.Instance.OnUIShown(backKey = new SheetBackKey(this, () => Decide(false)));
        since = Time.UnscaledTime;
        Place(0);
    }

    private void Decide(bool pays)
    {
        if (decide is not { } tell)
            return;
        decide = null;
        UIStackManager.Instance.OnUIClosed(backKey);
        (isLeaving, since) = (true, Time.UnscaledTime);
        tell(pays, answers[answer].How);
    }

    private void ShowAnswer() => SetText("Answer.Label", $"No real money. The store answers {answers[answer].Words}  ›");

    private void SetText(string part, string text) => parts[part].GetComponent<Text>()!.text = text;

    private void OnTouch(string part, Action action) => parts[part].GetComponent<Button>()!.Clicked.Add(action);

    private void Place(float shown)
    {
        var sheet = parts["Sheet"];
        sheet.AnchoredPosition = new Vector2(0, Maths.Lerp(-sheet.Rect.height - 40, 36, shown));
        parts["Shade"].GetComponent<CanvasGroup>()!.Alpha = shown;
    }
}
