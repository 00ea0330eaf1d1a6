using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Sdk.Foundation.Texts;
using Xunit;

namespace Brimhold.Sdk.Tests.Foundation.Texts;

public sealed class RightToLeftFieldTests : IDisposable
{
    private readonly UiStage stage = new();
    private readonly GameObject panel;

    public RightToLeftFieldTests() => panel = UiStage.Add<CanvasGroup>(stage.Canvas, "Panel", 0, 0, 600, 600).GameObject;

    public void Dispose() => stage.Dispose();

    private InputField Field(LineType lines = LineType.SingleLine, float width = 400, float height = 60)
    {
        var field = UiStage.Add<InputField>(panel.Transform, "Field", 0, 0, width, height);
        field.LineType = lines;
        field.Label = UiStage.Add<Text>(field, "Text", 0, 0, width, height);
        field.Label.FontSize = 30;
        field.Placeholder = UiStage.Add<Text>(field, "Hint", 0, 0, width, height);
        return field;
    }

    private InputFieldRTLAdapter Turned(LineType lines = LineType.SingleLine, float width = 400, float height = 60)
    {
        var field = Field(lines, width, height);
        var owner = field.GameObject;
        NativeRTLHelper.ConvertChildrenToRtl(panel);
        var turned = owner.GetComponent<InputFieldRTLAdapter>()!;
        stage.Frame();
        turned.BeginEditing();
        stage.Frame();
        return turned;
    }

    [Fact]
    public void EachKeyWritesOneLetterAndTheTextIsSeenInOrder()
    {
        var field = Turned();
        stage.Type("אב");
        stage.Type("ג");
        stage.Frame(3);
        Assert.Equal("אבג", field.text);
        Assert.Equal("גבא", field.Label!.text.Trim('\u200F'));
        Assert.Equal("גבא", field.InputFieldRtl.VisualText.Trim('\u200F'));
    }

    /// <summary>The cursor begins at the right, and the arrow keys go the way that they point.</summary>
    [Fact]
    public void ArrowsGoWhereTheyPoint()
    {
        var field = Turned();
        stage.Type("אבג");
        var end = field.InputFieldRtl.CaretCursorInfo.x;
        stage.Press(KeyCode.Left);
        Assert.Equal(3, field.CursorPlace);
        stage.Press(KeyCode.Right);
        Assert.Equal(2, field.CursorPlace);
        Assert.True(field.InputFieldRtl.CaretCursorInfo.x > end);
        stage.Press(KeyCode.Backspace);
        Assert.Equal("אג", field.text);
        stage.Press(KeyCode.Delete);
        Assert.Equal("א", field.text);

        field.text = "abc";
        field.CursorPlace = 1;
        stage.Press(KeyCode.Right);
        Assert.Equal(2, field.CursorPlace);
    }

    [Fact]
    public void WhatIsPastedKeepsToTheLimitAndComesBehindTheCursor()
    {
        var field = Turned();
        field.CharacterLimit = 5;
        stage.Type("אב");
        InputFieldRTL.Clipboard = "גד\r\nהו";
        stage.Press(KeyCode.V, KeyModifiers.Control);
        Assert.Equal("אבגדה", field.text);
        Assert.Equal(2, field.CursorPlace);
    }

    /// <summary>However long the lines are.</summary>
    [Theory]
    [InlineData("אבגדהוזחטי\nאבגדה", TextAnchor.UpperLeft)]
    [InlineData("אבגדהוזחטי\nאבגדה", TextAnchor.UpperCenter)]
    [InlineData("abcdefghij\nabcde", TextAnchor.UpperLeft)]
    public void TheCursorGoesStraightUpAndDown(string text, TextAnchor alignment)
    {
        var field = Turned(LineType.MultiLineNewline, height: 200);
        ((Text)field.Label!).Alignment = NativeRTLHelper.TransformRTLAlignment(alignment);
        field.text = text;
        field.CursorPlace = text.Length - 2;
        stage.Frame();
        var below = field.InputFieldRtl.CaretCursorInfo;
        stage.Press(KeyCode.Up);
        stage.Frame();
        var above = field.InputFieldRtl.CaretCursorInfo;
        Assert.True(above.y > below.y);
        Assert.Equal(below.x, above.x, 12f);
        stage.Press(KeyCode.Down);
        Assert.Equal(text.Length - 2, field.CursorPlace);
    }

    [Fact]
    public void AnEmptyFirstLineGoesWithBackspace()
    {
        var field = Turned(LineType.MultiLineNewline, height: 200);
        field.text = "\nאב";
        field.CursorPlace = 1;
        stage.Frame();
        stage.Press(KeyCode.Backspace);
        Assert.Equal("אב", field.text);
    }

    /// <summary>Every place of the text is found again by a touch at its cursor.</summary>
    [Theory]
    [InlineData("אבג דהו")]
    [InlineData("אב cd גד")]
    [InlineData("אב\n\nגד הו")]
    [InlineData("ab גד")]
    [InlineData("Some words that take more than one line here")]
    public void ATouchPutsTheCursorThere(string text)
    {
        var field = Turned(LineType.MultiLineNewline, height: 200);
        field.text = text;
        for (var place = 0; place <= text.Length; place++)
        {
            field.CursorPlace = place;
            stage.Frame();
            var caret = field.InputFieldRtl.CaretCursorInfo;
            var point = field.Label!.Transform.TransformPoint(new Vector3(caret.XMax, caret.y + caret.height / 2, 0));
            stage.Tap(point.x, point.y);
            stage.Frame();
            // At a border between two directions one point belongs to two places.
            Assert.Equal(caret.x, field.InputFieldRtl.CaretCursorInfo.x, 0.6f);
            Assert.Equal(caret.y, field.InputFieldRtl.CaretCursorInfo.y, 0.6f);
            stage.Frame(30);
        }
    }

    /// <summary>The last letters of both have become one sign, and what is written next must not come into its midst.</summary>
    [Theory]
    [InlineData("אב😀")]
    [InlineData("قال لا")]
    public void ATouchAtTheEndLeadsBehindTheLastLetter(string text)
    {
        var field = Turned();
        field.text = text;
        field.CursorPlace = text.Length;
        stage.Frame();
        var caret = field.InputFieldRtl.CaretCursorInfo;
        var point = field.Label!.Transform.TransformPoint(new Vector3(caret.XMax + 2, caret.y + caret.height / 2, 0));
        stage.Tap(point.x, point.y);
        Assert.Equal(text.Length, field.CursorPlace);
    }

    [Fact]
    public void ALongTextStaysInItsField()
    {
        var field = Turned(width: 150);
        stage.Type("אבגדהוזחטיכלמנסעפצקרשת");
        var room = field.Label!.RectTransform.Rect;
        var caret = field.InputFieldRtl.CaretCursorInfo;
        Assert.InRange(caret.XMax, room.XMin - 1, room.XMax + 1);
        Assert.EndsWith("ת", field.text);
        Assert.Contains("ת", field.Label.text);
        Assert.DoesNotContain("א", field.Label.text);
    }

    /// <summary>What follows in the text lies to the left.</summary>
    [Fact]
    public void ASelectionThatIsDraggedBeyondTheEdgeGoesOn()
    {
        var field = Turned(width: 150);
        field.text = "אבגדהוזחטיכלמנסעפצקרשת";
        field.CursorPlace = 0;
        stage.Frame();
        stage.Drag(new Vector2(100, 30), new Vector2(-20, 30), 4, release: false);
        stage.Frame(60);
        Assert.Equal(field.text.Length, field.CursorPlace);
        Assert.NotEmpty(field.SelectedText);
    }

    [Fact]
    public void AFieldKeepsAllItHasWhenItIsTurnedThereAndBack()
    {
        var field = Field();
        (field.text, field.CharacterLimit, field.ContentType) = ("אב", 7, ContentType.Password);
        var heard = new List<string>();
        field.ValueChanged.Add(heard.Add);
        var owner = field.GameObject;
        for (var i = 0; i < 2; i++)
        {
            NativeRTLHelper.ConvertChildrenToRtl(panel);
            Check<InputFieldRTLAdapter, TextRTL>();
            NativeRTLHelper.ConvertChildrenToLtr(panel);
            Check<InputField, Text>();
        }
        Assert.Empty(heard);
        owner.GetComponent<InputField>()!.text = "ג";
        Assert.Equal(["ג"], heard);

        void Check<TField, TLabel>()
        {
            var now = Assert.IsType<TField>(owner.GetComponent<InputField>());
            var input = (InputField)(object)now!;
            Assert.Equal(("אב", 7, ContentType.Password), (input.text, input.CharacterLimit, input.ContentType));
            Assert.IsType<TLabel>(input.Label);
            Assert.IsType<TLabel>(input.Placeholder);
            stage.Frame();
            Assert.Equal("••", input.Label!.text.Trim('\u200E', '\u200F'));
        }
    }

    /// <summary>A field whose text scrolls holds its label in a frame.</summary>
    [Fact]
    public void ALabelThatLiesDeeperInItsFieldIsTurnedOnce()
    {
        var field = Field();
        var owner = field.GameObject;
        field.Label!.Transform.SetParent(UiStage.Add<CanvasGroup>(field, "Frame", 0, 0, 400, 60).Transform);
        for (var i = 0; i < 2; i++)
        {
            NativeRTLHelper.ConvertChildrenToRtl(panel);
            Assert.Same(owner.GetComponent<InputField>()!.Label, Assert.Single(owner.Transform.Find("Frame")!.GetComponentsInChildren<Text>(true)));
            NativeRTLHelper.ConvertChildrenToLtr(panel);
            Assert.Same(owner.GetComponent<InputField>()!.Label, Assert.Single(owner.Transform.Find("Frame")!.GetComponentsInChildren<Text>(true)));
        }
    }

    [Fact]
    public void ALabelKeepsItsLooksAndItsText()
    {
        var label = UiStage.Add<Text>(panel.Transform, "Label", 0, 0, 300, 100);
        (label.Alignment, label.Overflow, label.LineSpacing, label.SupportsTags) = (TextAnchor.UpperLeft, true, 1.4f, false);
        label.text = "אב <b>";
        var link = UiStage.Add<ORN.Core.UI.ORNHyperlinkText>(panel.Transform, "Link", 0, 0, 300, 100);
        var owner = label.GameObject;
        NativeRTLHelper.ConvertChildrenToRtl(panel);
        NativeRTLHelper.ConvertChildrenToRtl(panel);
        Assert.Equal(TextAnchor.UpperRight, owner.GetComponent<TextRTL>()!.Alignment);
        Assert.False(link.IsDestroyed);
        NativeRTLHelper.ConvertChildrenToLtr(panel);
        label = Assert.IsType<Text>(owner.GetComponent<Text>());
        Assert.Equal(("אב <b>", TextAnchor.UpperLeft, true, 1.4f, false),
            (label.text, label.Alignment, label.Overflow, label.LineSpacing, label.SupportsTags));
    }
}
