using System.Collections.Generic;
using System.Linq;

namespace Brimhold.Engine;

/// <summary>Which of the objects in a camera's view to draw once more, and how.</summary>
public sealed class ObjectFilter
{
    private DrawFilter filter;

    /// <param name="passNames">Null or empty: the usual passes.</param>
    public ObjectFilter(IEnumerable<string>? passNames = null)
    {
        var names = passNames?.ToArray() ?? [];
        filter = new DrawFilter(names.Length == 0 ? PassNames.Usual : new PassNames(names));
        Transparent = false;
    }

    /// <summary>Transparent things, from back to front; else the opaque ones.</summary>
    public bool Transparent
    {
        get => filter.LowestQueue > DrawList.LastOpaqueQueue;
        set => (filter.LowestQueue, filter.HighestQueue) = value ? (DrawList.LastOpaqueQueue + 1, int.MaxValue) : (0, DrawList.LastOpaqueQueue);
    }

    public int LayerMask
    {
        get => filter.LayerMask;
        set => filter.LayerMask = value;
    }

    /// <summary>Takes the place of all objects' own materials.</summary>
    public Material? OverrideMaterial
    {
        get => filter.Override;
        set => filter.Override = value;
    }

    public int OverridePass
    {
        get => filter.OverridePass;
        set => filter.OverridePass = value;
    }

    internal ref readonly DrawFilter Value => ref filter;

    public void SetDepth(bool write, CompareFunction test) => State.Depth = (test, write);

    public void SetStencil(int reference, CompareFunction test, StencilOperation pass, StencilOperation fail, StencilOperation depthFail) =>
        State.Stencil = ((byte)reference, test, pass, fail, depthFail);

    private StateOverride State => filter.State ??= new StateOverride();
}
