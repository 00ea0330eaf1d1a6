using System;
using Brimhold.Engine;
using Quarn.Modular.UI;

namespace Brimhold.Game.WorldMap;

/// <summary>Finds the elements of one of the map editor's panels by their names.</summary>
internal readonly struct EditorWidgets(Component panel)
{
    private readonly UIHierarchy? table = panel.GetComponent<UIHierarchy>();

    /// <exception cref="InvalidOperationException">There is none of the kind.</exception>
    public T Find<T>(string name) where T : EngineObject =>
        table?[name] as T ?? throw new InvalidOperationException($"{panel.Name} has no {typeof(T).Name} \"{name}\"");
}
