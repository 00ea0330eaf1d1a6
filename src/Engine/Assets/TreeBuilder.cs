using System;
using System.Collections.Generic;
using System.Diagnostics;
using System.Globalization;
using Brimhold.Formats.Bundles;

namespace Brimhold.Engine;

/// <summary>
/// Builds the unborn objects of a scene or template from their packed form: first all objects and components, then their
/// fields, then the after-load hooks. The work can be spread over frames.
/// </summary>
internal sealed class TreeBuilder(byte[] data, FieldReader reader)
{
    private readonly List<Component?> components = [];
    private readonly List<(ShapeLink Shape, byte Enabled)> states = [];
    private GameObject[] objects = [];
    private int position;
    private int created;
    private int filled;
    private int finished;

    public List<GameObject> Roots { get; } = [];

    public float Progress =>
        objects.Length == 0 ? 0 : (created + filled + finished) / (float)(objects.Length + 2 * Math.Max(1, components.Count));

    /// <summary>Called when all objects exist and none is filled yet: whatever they refer to may now refer to them.</summary>
    public Action? Created { get; init; }

    public void Run() => Step(long.MaxValue);

    /// <param name="end">A time stamp of <see cref="Stopwatch"/>; at least one piece of work is done before it is looked at.</param>
    /// <returns>true when the tree is complete.</returns>
    public bool Step(long end)
    {
        var input = new PackedInput(data, position);
        if (objects.Length == 0)
        {
            objects = new GameObject[input.Count(6)];
            if (objects.Length == 0)
                return true;
        }
        do
        {
            if (created < objects.Length)
                CreateObject(ref input);
            else if (filled < components.Count)
                FillComponent(ref input);
            else if (finished < components.Count)
                StoredHooks.AfterLoad(components[finished++]);
            else
                return true;
        }
        while (end == long.MaxValue || Stopwatch.GetTimestamp() < end);
        position = input.Position;
        return false;
    }

    private void CreateObject(ref PackedInput input)
    {
        var parent = input.Index(created + 1);
        var name = reader.Name(ref input);
        var active = input.Byte() != 0;
        string layer = reader.Name(ref input), tag = reader.Name(ref input);
        var count = input.Count(2);

        GameObject? item = null;
        for (var i = 0; i < count; i++)
        {
            var shape = reader.Shape(ref input);
            states.Add((shape, input.Byte()));
            var type = shape.Component;
            // The transform stands first; it comes with the object.
            item ??= GameObject.CreateUnborn(name, type == typeof(RectTransform));
            components.Add(type is null ? null : AddComponent(item, type));
            if (type is null)
                reader.Complain($"\"{name}\" has a component of the class {shape.Class}, which doesn't exist");
        }
        item ??= GameObject.CreateUnborn(name, false);
        AddNeeded(item);
        item.activeSelf = active;
        item.Tag = tag;
        item.Layer = LayerOf(layer, name);
        objects[created++] = item;
        if (parent == 0)
            Roots.Add(item);
        else
            item.transform.SetParent(objects[parent - 1].transform, keepWorld: false);
        if (created == objects.Length)
        {
            reader.Locals = [.. objects, .. components];
            Created?.Invoke();
        }
    }

    private Component? AddComponent(GameObject item, Type type)
    {
        if (item.transform.GetType() == type)
            return item.transform;
        try
        {
            return item.AddUnborn(type);
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, $"creating the component {type.Name} of \"{item.Name}\"");
            return null;
        }
    }

    private static void AddNeeded(GameObject item)
    {
        for (var i = 0; i < item.ComponentCount; i++)
        {
            foreach (var need in ComponentType.Of(item.ComponentAt(i).GetType()).Needs)
            {
                if (item.GetComponent(need) is null)
                    item.AddUnborn(need);
            }
        }
    }

    private void FillComponent(ref PackedInput input)
    {
        var component = components[filled];
        var (shape, enabled) = states[filled++];
        var length = input.Count();
        if (component is null)
        {
            input.Bytes(length);
            return;
        }
        var end = input.Position + length;
        var fields = StoredFields.Of(component.GetType());
        ref var start = ref FieldPlace.Start(component);
        reader.Fields(ref start, ref input, shape.For(fields));
        // 0 leaves it to the class, 1 is off and 2 is on.
        if (enabled > 0 && fields.EnabledFlag is { } flag)
            FieldPlace.At<bool>(ref start, flag.Distance) = enabled == 2;
        if (input.Position != end)
            throw new DamagedBundleException($"the fields of a {component.GetType().Name} end in the wrong place");
    }

    private int LayerOf(string layer, string name)
    {
        if (layer.Length == 0)
            return Layers.Default;
        if (int.TryParse(layer, NumberStyles.None, CultureInfo.InvariantCulture, out var number))
            return Math.Min(number, 31);
        if (Layers.Of(layer) is var known and >= 0)
            return known;
        reader.Complain($"\"{name}\" has the layer {layer}, which doesn't exist");
        return Layers.Default;
    }
}
