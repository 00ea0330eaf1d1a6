using System.Linq;
using Brimhold.Engine;
using Brimhold.Toolkit.Effects;
using Brimhold.Toolkit.Ui;
using Xunit;

namespace Brimhold.Game.Tests.Effects;

/// <summary>Effects that lie on panels of the interface.</summary>
public sealed class PanelEffectTests
{
    private static Canvas Window(UiStage stage, int order, int layer)
    {
        var window = UiStage.MakeCanvas("window", stage.Canvas.Transform);
        (window.OverrideSorting, window.SortingOrder, window.SortingLayer) = (true, order, layer);
        return window;
    }

    private static MeshRenderer AddEffect(Transform parent)
    {
        var effect = new GameObject("effect").AddComponent<MeshRenderer>();
        effect.Transform.SetParent(parent, false);
        effect.SharedMaterial = new Material("Effects/Particle");
        return effect;
    }

    [Fact]
    public void APanelFromThePoolIsSortedAboveEachWindowThatItIsOpenedIn()
    {
        using var stage = new UiStage();
        var panel = UiStage.MakeCanvas("panel", null);
        panel.SortingOrder = 3;
        var effect = AddEffect(panel.Transform);
        var order = panel.GameObject.AddComponent<CanvasOrder>();
        (int, int, int) Places() => (panel.SortingOrder, effect.SortingOrder, effect.SortingLayer);
        // In the pool it has no window yet.
        stage.Frame();
        Assert.Equal((3, 0, 0), Places());

        foreach (var (above, layer) in new[] { (10, 1), (20, 2) })
        {
            panel.GameObject.SetActive(false);
            panel.GameObject.SetActive(true);
            panel.Transform.SetParent(Window(stage, above, layer).Transform, false);
            stage.Frame();
            Assert.Equal((above + 3, above + 3, layer), Places());
        }
        order.UpdateSortingOrder(5);
        Assert.Equal((25, 25, 2), Places());
        // Also before its first frame.
        var fresh = UiStage.MakeCanvas("fresh", panel.Transform.Parent);
        fresh.GameObject.AddComponent<CanvasOrder>().UpdateSortingOrder(7);
        stage.Frame();
        Assert.Equal(27, fresh.SortingOrder);
        var late = AddEffect(panel.Transform);
        OpenEffectHelper.CalcCanvasOrder(late.GameObject);
        Assert.Equal(25, late.SortingOrder);
    }

    [Fact]
    public void AnEffectIsCutWhereTheListsAroundItOverlap()
    {
        using var stage = new UiStage();
        var outer = UiStage.Add<ScrollView>(stage.Canvas, "outer", 100, 100, 200, 300);
        var inner = UiStage.Add<ScrollView>(outer, "inner", 50, -40, 400, 100);
        var effect = AddEffect(inner.Transform);
        var control = effect.GameObject.AddComponent<EffectController>();
        (control.IsStartClip, control.IsClip) = (true, true);
        stage.Frame();
        var material = effect.SharedMaterial!;
        Assert.Equal((new Vector4(150, 100, 300, 160), 1, true),
            (material.GetVector("_ClipRect"), material.GetFloat("_UIClip"), material.IsKeywordEnabled("UNITY_UI_CLIP_RECT")));
        // The window has another size now, and the list another place.
        ((RectTransform)outer.Transform).AnchoredPosition += new Vector2(10, 20);
        stage.Frame();
        Assert.Equal(new Vector4(160, 120, 310, 180), material.GetVector("_ClipRect"));
        ((RectTransform)outer.Transform).AnchoredPosition -= new Vector2(10, 20);
        control.ResetClip();
        stage.Frame();
        Assert.False(material.IsKeywordEnabled("UNITY_UI_CLIP_RECT"));
        // From the pool it comes into another list.
        effect.Transform.SetParent(outer.Transform, false);
        stage.Frame();
        Assert.Equal((new Vector4(100, 100, 300, 400), true), (material.GetVector("_ClipRect"), material.IsKeywordEnabled("UNITY_UI_CLIP_RECT")));
        // So does a row with all that lies on it.
        var row = UiStage.Add<Image>(outer, "row", 0, 0, 10, 10);
        effect.Transform.SetParent(row.Transform, false);
        stage.Frame();
        row.GameObject.SetActive(false);
        row.Transform.SetParent(UiStage.Add<ScrollView>(stage.Canvas, "next", 10, 20, 30, 40).Transform, false);
        row.GameObject.SetActive(true);
        stage.Frame();
        Assert.Equal(new Vector4(10, 20, 40, 60), material.GetVector("_ClipRect"));
    }

    /// <summary>Whether it comes alone or with all that it lies on.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void AnEffectThatAScriptHasCutIsCutByWhatItsPresentPanelHas(bool withRow)
    {
        using var stage = new UiStage();
        var lists = new[] { 10, 200 }.Select(x => UiStage.Add<ScrollView>(stage.Canvas, "list", x, 20, 30, 40).Transform).ToArray();
        var row = UiStage.Add<Image>(lists[0], "row", 0, 0, 10, 10).Transform;
        var effect = AddEffect(row);
        var control = effect.GameObject.AddComponent<EffectController>();
        stage.Frame();
        control.DoClip(false);
        var material = effect.Material!;
        Assert.Equal(new Vector4(10, 20, 40, 60), material.GetVector("_ClipRect"));
        var moved = withRow ? row : effect.Transform;
        Move(lists[1]);
        Assert.Equal(new Vector4(200, 20, 230, 60), material.GetVector("_ClipRect"));
        Move(stage.Canvas.Transform);
        Assert.True(material.GetVector("_ClipRect").z > 1e9f);
        control.ResetClip();
        Move(lists[0]);
        Assert.False(material.IsKeywordEnabled("UNITY_UI_CLIP_RECT"));

        var masks = new[] { "round", "square" }.Select(name => UiStage.Add<Image>(stage.Canvas, name, 0, 0, 100, 100).GameObject.AddComponent<CustomUIMask>().Transform).ToArray();
        Move(masks[0]);
        control.DoClipByStencil();
        control.DoClip(false);
        Move(masks[1]);
        Assert.Equal((1, true), (material.GetInt("_Stencil"), material.IsKeywordEnabled("UNITY_UI_CLIP_RECT")));
        Move(stage.Canvas.Transform);
        Assert.Equal(0, material.GetInt("_Stencil"));

        void Move(Transform parent)
        {
            moved.GameObject.SetActive(false);
            moved.SetParent(parent, false);
            moved.GameObject.SetActive(true);
            stage.Frame();
        }
    }

    [Fact]
    public void AnEffectIsCutOnlyByTheMaskOfItsPresentPanel()
    {
        using var stage = new UiStage();
        var masks = new[] { "round", "square" }.Select(name => UiStage.Add<Image>(stage.Canvas, name, 0, 0, 100, 100).GameObject.AddComponent<CustomUIMask>().Transform).ToArray();
        var plain = UiStage.Add<Image>(stage.Canvas, "plain", 0, 0, 100, 100).Transform;
        var row = UiStage.Add<Image>(masks[0], "row", 0, 0, 10, 10).Transform;
        foreach (var written in new[] { 0, 3 })
        {
            row.SetParent(masks[0], false);
            var effect = AddEffect(row);
            effect.Material!.SetInt("_Stencil", written);
            var control = effect.GameObject.AddComponent<EffectController>();
            (control.IsStartClip, control.IsClipByStencil) = (true, true);
            void See(int reference)
            {
                stage.Frame();
                Assert.Equal(reference, effect.Material!.GetInt("_Stencil"));
            }
            See(1);
            effect.Transform.SetParent(plain, false);
            See(written);
            effect.Transform.SetParent(row, false);
            See(1);
            // It also comes with all that it lies on.
            foreach (var (panel, reference) in new[] { (masks[1], 1), (plain, written) })
            {
                row.GameObject.SetActive(false);
                row.SetParent(panel, false);
                row.GameObject.SetActive(true);
                See(reference);
            }
        }
    }

    [Fact]
    public void AnEffectFadesWithItsPanelAndNoticesLateParts()
    {
        using var stage = new UiStage();
        var group = UiStage.Add<CanvasGroup>(stage.Canvas, "panel", 0, 0, 100, 100);
        var effect = AddEffect(group.Transform);
        effect.GameObject.AddComponent<EffectController>().IsAutoFade = true;
        var block = new MaterialBlock();
        float Alpha()
        {
            effect.GetBlock(block);
            return block.GetFloat("_AlphaFade");
        }
        foreach (var alpha in new[] { 0.25f, 0.75f })
        {
            group.Alpha = alpha;
            stage.Frame();
            Assert.Equal(alpha, Alpha());
        }
        // For five more frames it is written again, then left alone.
        stage.Frame(4);
        effect.SetBlock(null);
        stage.Frame();
        Assert.Equal(0.75f, Alpha());
        effect.SetBlock(null);
        stage.Frame(3);
        Assert.False(effect.HasBlock);

        // From the pool it comes onto another panel.
        effect.GameObject.SetActive(false);
        var other = UiStage.Add<CanvasGroup>(stage.Canvas, "other", 0, 0, 100, 100);
        other.Alpha = 0.5f;
        effect.Transform.SetParent(other.Transform, false);
        effect.GameObject.SetActive(true);
        stage.Frame();
        Assert.Equal(0.5f, Alpha());
    }
}
