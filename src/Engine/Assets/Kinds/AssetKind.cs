using System;
using System.Collections.Generic;
using System.Text;
using Brimhold.Formats.Bundles;

namespace Brimhold.Engine;

/// <summary>How assets of one kind become objects. A kind that has no entry here is a data asset, stored as a record of its class.</summary>
/// <param name="Type">null when nothing can be loaded by that name: scenes are, and classes that don't exist.</param>
/// <param name="Prepare">Runs on any thread, as soon as the data is read.</param>
/// <param name="Build">Runs on the main thread.</param>
internal sealed record AssetKind(Type? Type, Func<byte[], PackedNames, object?> Prepare, Func<AssetSlot, object, EngineObject?> Build)
{
    private static readonly Dictionary<string, AssetKind> known = new()
    {
        [AssetKinds.Scene] = new(null, Plain, (_, _) => null),
        [AssetKinds.Template] = new(typeof(GameObject), Plain, Template),
        [AssetKinds.Text] = new(typeof(TextAsset), Plain, (_, data) => new TextAsset((byte[])data)),
        [AssetKinds.Texture] = new(typeof(Texture2D), PictureAsset.Decode, PictureAsset.Build),
        [AssetKinds.Sprite] = new(typeof(Sprite), Plain, PictureAsset.BuildSprite),
        [AssetKinds.Mesh] = new(typeof(Mesh), Plain, MeshAsset.Build),
        [AssetKinds.AnimationClip] = new(typeof(AnimationClip), Plain, (slot, data) => AnimationClip.Load(slot, (byte[])data)),
        [AssetKinds.Material] = new(typeof(Material), Plain, MaterialAsset.Build),
        [AssetKinds.Font] = new(typeof(Font), Plain, (slot, data) => Font.FromFile(slot.Entry.Name, (byte[])data)),
        [AssetKinds.Sound] = new(typeof(SoundClip), SoundData.Unpack, (_, data) => new SoundClip((SoundData)data)),
        [AssetKinds.Video] = new(typeof(VideoClip), Plain, (_, data) => new VideoClip((byte[])data)),
        [AssetKinds.Shader] = new(typeof(Shader), Plain, (_, data) => Shader.FromText(Encoding.UTF8.GetString((byte[])data))),
    };

    public static AssetKind Of(string name)
    {
        if (known.TryGetValue(name, out var kind))
            return kind;
        var type = ClassNames.Find(name, typeof(EngineObject));
        if (type is { IsAbstract: true } || typeof(Component).IsAssignableFrom(type))
            type = null;
        return known[name] = new AssetKind(type, Plain, (slot, data) => Record(slot, (byte[])data, type!));
    }

    /// <summary>What to do with the data once it is read. Unlike <see cref="Of"/> it waits for no class, so that reading can begin at once.</summary>
    public static Func<byte[], PackedNames, object?> PreparationOf(string name) => known.TryGetValue(name, out var kind) ? kind.Prepare : Plain;

    /// <summary>Whether there is more to do than to read the data.</summary>
    public static bool IsDecoded(string name) => PreparationOf(name) != Plain;

    private static object Plain(byte[] data, PackedNames names) => data;

    private static GameObject? Template(AssetSlot slot, object data)
    {
        var uses = slot.IsPrepared ? null : Preparation.InHaste(slot);
        TreeBuilder? builder = null;
        builder = new TreeBuilder((byte[])data, slot.Reader()) { Created = () => slot.Publish(builder!.Roots[0]) };
        try
        {
            builder.Run();
        }
        finally
        {
            uses?.Finish();
        }
        if (builder.Roots.Count != 1)
            EngineLog.Warn($"{slot} has {builder.Roots.Count} roots; a template is one object with all it needs below it");
        return builder.Roots.Count == 0 ? null : builder.Roots[0];
    }

    private static EngineObject Record(AssetSlot slot, byte[] data, Type type)
    {
        var made = (EngineObject)StoredFields.Of(type).Create();
        slot.Publish(made);
        slot.Reader().Object(made, data);
        return made;
    }
}
