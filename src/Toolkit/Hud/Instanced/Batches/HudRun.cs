using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

/// <summary>Keeps the instanced labels going. Scenes that have some need one of it; with the last one all labels end.</summary>
public class HudRun : Behaviour
{
    private static readonly List<HudRun> living = [];

    protected override void Awake() => living.Add(this);

    protected override void Update() => HudRendererCenter.Update();

    protected override void LateUpdate() => HudRendererCenter.LateUpdate();

    protected override void OnDestroy()
    {
        // The next scene may have its own already.
        living.RemoveAll(run => ReferenceEquals(run, this) || run.IsDestroyed);
        if (living.Count == 0)
            HudRendererCenter.Destory();
    }
}
