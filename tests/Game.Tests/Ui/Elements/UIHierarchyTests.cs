/*
 * Covers what a screen's UIHierarchy keeps under its keys and hands to scripts, and a layout value
 * that follows another element. Tests store elements through the indexer and read them back, raw
 * with GetSerializeComponent or the way scripts do with GetItemByKey, which gives many kinds
 * inside a UIWrapper. The wrapper stays with its element, so what is set on it lasts from one
 * lookup to the next. Every test has its own canvas and screen.
 */
using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Ui;
using Quarn.Modular.UI;
using Xunit;

namespace Brimhold.Game.Tests.Ui;

public sealed class UIHierarchyTests : IDisposable
{
    private readonly UiStage stage = new();
    private readonly UIHierarchy screen;

    public UIHierarchyTests() => screen = Add<UIHierarchy>("Screen");

    public void Dispose() => stage.Dispose();

    private T Add<T>(string name) where T : Component => UiStage.Add<T>(stage.Canvas, name, 0, 0, 50, 50);

    [Fact]
    public void AKeyKeepsItsFirstElement()
    {
        // Without entries there is no key list at all, not an empty one.
        Assert.Null(screen.GetItemKeys());
        using var log = new LogLines();
        var (first, second) = (Add<Button>("first"), Add<Button>("second"));
        screen["Button_OK"] = first;
        screen["Button_OK"] = second;
        screen["Button_Cancel"] = null;
        Assert.Equal(["has same key:[Button_OK]  [second]"], log.Lines);
        // The key set to null isn't listed, and the second button has left no trace but the log
        // line.
        Assert.Equal(["Button_OK"], screen.GetItemKeys()!);
        Assert.Same(first, screen.GetSerializeComponent<Button>("Button_OK"));
        // An element of another type than the one asked for reads as null.
        Assert.Null(screen.GetSerializeComponent<Text>("Button_OK"));
        Assert.Null(screen["Button_Cancel"]);
        // No usual element, so scripts get it as it is.
        Assert.Same(first, screen.GetItemByKey("Button_OK"));

        // A screen is a copy of its template.
        var copy = EngineObject.Copy(stage.Canvas.GameObject).GetComponentInChildren<UIHierarchy>()!;
        Assert.Equal("first", copy.GetSerializeComponent<Button>("Button_OK")!.Name);
        // The copy must point to the button inside itself; otherwise every screen would change its
        // template's elements.
        Assert.NotSame(first, copy["Button_OK"]);

        // Once its element is destroyed, a key that is still stored gives null.
        EngineObject.DestroyNow(first.GameObject);
        Assert.Null(screen.GetItemByKey("Button_OK"));
    }

    [Fact]
    public void ScriptsGetUsualElementsWrapped()
    {
        var label = Add<OpenLocalizationText>("label");
        var plain = Add<Text>("plain");
        var picture = Add<UIDynamicRawImage>("picture");
        var part = Add<UIHierarchy>("part");
        // One element is switched off so that Check also sees a wrapper whose own flag starts as
        // false.
        plain.GameObject.SetActive(false);
        (screen["l"], screen["p"], screen["r"], screen["g"], screen["h"]) = (label, plain, picture, stage.Canvas.GameObject, part);

        Check("l", UIWrapperDefine.ObjTypeDefine.Text, label);
        // A plain Text is typed as text too, yet the wrapper's Text stays null, unlike for the
        // localized label.
        Check("p", UIWrapperDefine.ObjTypeDefine.Text, null);
        Check("r", UIWrapperDefine.ObjTypeDefine.RawImage, picture);
        Check("g", UIWrapperDefine.ObjTypeDefine.GameObject, null);
        Assert.Same(part, screen.GetItemByKey("h"));
        // The nested hierarchy is returned as itself but has a wrapper beside it, of no particular
        // kind.
        Assert.Equal(UIWrapperDefine.ObjTypeDefine.None, part.GetComponent<UIWrapper>()!.TypeEnum);

        void Check(string key, UIWrapperDefine.ObjTypeDefine kind, Component? shown)
        {
            var wrapper = Assert.IsType<UIWrapper>(screen.GetItemByKey(key));
            // A second lookup must find the first wrapper, or the flags set on it would be lost.
            Assert.Same(wrapper, screen.GetItemByKey(key));
            Assert.Equal((kind, wrapper.activeSelf), (wrapper.TypeEnum, wrapper.ComUnlockFlag));
            Assert.Same(shown, kind == UIWrapperDefine.ObjTypeDefine.RawImage ? wrapper.RawImage : wrapper.Text);
        }
    }

    /// <summary>The screen asks for it again while the guide or an unlock keeps it away.</summary>
    [Theory]
    [InlineData(true, true)]
    [InlineData(true, false)]
    [InlineData(false, true)]
    public void WhatTheScreenWantsIsKeptWhileOthersHideIt(bool wants, bool isGuide)
    {
        screen["b"] = Add<UIDynamicImage>("button");
        Element().SetActive(wants);
        Hide(false);
        // This lookup happens while the element is hidden. It must not take the hidden state for
        // the screen's own wish, or the element would stay away after the others agree.
        Element();
        Hide(true);
        Assert.Equal(wants, Element().activeSelf);

        UIWrapper Element() => (UIWrapper)screen.GetItemByKey("b")!;

        void Hide(bool agree)
        {
            if (isGuide)
                Element().SetActiveByGuideUnlock(agree);
            else
                Element().SetActiveBySystemUnlock(agree);
        }
    }

    [Fact]
    public void ALengthFollowsAnotherElement()
    {
        var reference = UiStage.Add<RectTransform>(stage.Canvas, "reference", 0, 0, 200, 80);
        var value = new LayoutElementExtendedValue { Reference = reference, ReferenceDelta = 10 };
        // Kind 1 takes the width, 200 + 10, and kind 2 the height, 80 + 10. Kind 0 has no
        // reference and adds the 10 to the last value, so 90 becomes 100 and then 110.
        Assert.Equal([210, 210, 90, 100, 110], Array.ConvertAll([1, 1, 2, 0, 0], ValueFor));
        using var log = new LogLines();
        value.Reference = null;
        // Without its reference the value is left at 110 and the log says why.
        Assert.Equal(110, ValueFor(1));
        Assert.StartsWith("This needs a reference", Assert.Single(log.Lines));

        float ValueFor(int kind)
        {
            value.ReferenceType = (LayoutElementExtendedValue.ReferenceTypes)kind;
            value.ProcessTargetValue(screen);
            return value.TargetValue;
        }
    }
}
