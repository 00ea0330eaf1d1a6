using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

/// <summary>Keeps the instanced labels going. Scenes that have some need one of it; with it all labels end.</summary>
public class HudRun : Behaviour
{
    protected override void Update() => HudRendererCenter.Update();

    protected override void LateUpdate() => HudRendererCenter.LateUpdate();

    protected override void OnDestroy() => HudRendererCenter.Destory();
}
