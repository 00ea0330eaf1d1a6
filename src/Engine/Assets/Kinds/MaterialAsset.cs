/*
 * Builds a Material from its packed record. Build publishes the still empty material, then goes
 * through the field names of the record's shape and reads the values in the same order from one
 * PackedInput, which the methods share by reference. ReadProperties chooses the material's setter
 * by the tag of each value and, for records, by the names in their shape. Each branch must take
 * exactly its own value off the input, because the next name is matched with whatever stands
 * there.
 */
using System.Collections.Generic;
using Brimhold.Formats.Bundles;

namespace Brimhold.Engine;

/// <summary>
/// Materials are stored with the name of their shader, keywords, queue and the values of the shader's properties. What a value
/// means follows from its form: a number, a colour (r, g, b), a vector (x, y, z, w), a list of numbers or a texture.
/// </summary>
internal static class MaterialAsset
{
    /// <summary>
    /// Filled through the reader by name, so its field names are the keys in the stored record.
    /// Renaming one would lose that value.
    /// </summary>
    private struct TilingValue
    {
        public Texture? texture;
        public Vector2 scale;
        public Vector2 offset;
    }

    public static EngineObject Build(AssetSlot slot, object data)
    {
        var material = new Material((Shader?)null);
        // Comes before any reading, so that the slot has its object while the references below are
        // being resolved.
        slot.Publish(material);
        var reader = slot.Reader();
        var input = new PackedInput((byte[])data);
        // Data that is no record at all ends the loading. Misfits further in are reported to the
        // reader, and the loop goes on with the next field.
        if (input.Tag() != ValueTag.Record)
            throw new DamagedBundleException("a record was expected");
        foreach (var field in reader.Shape(ref input).FieldNames)
        {
            switch (field)
            {
                case "shader":
                    material.Shader = ReadShader(ref input, reader);
                    break;
                case "renderQueue":
                    material.RenderQueue = Read<int>(ref input, reader);
                    break;
                case "instancing":
                    material.Instancing = Read<bool>(ref input, reader);
                    break;
                case "keywords":
                    foreach (var keyword in ReadTexts(ref input, reader))
                        material.EnableKeyword(keyword);
                    break;
                // The guard always holds; it is there to take the tag and name it. It runs for
                // "properties" alone, so the default branch still finds the whole value to skip.
                case "properties" when input.Tag() is var tag:
                    if (tag == ValueTag.Record)
                        ReadProperties(material, ref input, reader);
                    else
                        reader.Misfit(tag, ref input, "a record of properties");
                    break;
                default:
                    reader.Skip(ref input);
                    break;
            }
        }
        return material;
    }

    /// <summary>
    /// Takes a reference or a shader's name. Otherwise, or when no shader has that name, the result
    /// is null and the material's shader is set to that.
    /// </summary>
    private static Shader? ReadShader(ref PackedInput input, FieldReader reader)
    {
        var tag = input.Tag();
        if (tag is ValueTag.Asset or ValueTag.BuiltIn)
            return (Shader?)reader.Reference(tag, ref input, typeof(Shader));
        if (tag != ValueTag.Text)
        {
            reader.Misfit(tag, ref input, "a shader's name");
            return null;
        }
        var name = input.Text();
        var shader = Shader.Find(name);
        if (shader is null)
            reader.Complain($"there is no shader \"{name}\"");
        return shader;
    }

    private static void ReadProperties(Material material, ref PackedInput input, FieldReader reader)
    {
        foreach (var name in reader.Shape(ref input).FieldNames)
        {
            // Read and reader.Value need the tag still in the input, so branches that use them on
            // the whole value go back to here first. References and lists go on behind the tag.
            var start = input;
            var tag = input.Tag();
            switch (tag)
            {
                case ValueTag.Integer or ValueTag.Single or ValueTag.Double or ValueTag.True or ValueTag.False:
                    input = start;
                    material.SetFloat(name, Read<float>(ref input, reader));
                    break;
                case ValueTag.Asset or ValueTag.BuiltIn:
                    material.SetTexture(name, (Texture?)reader.Reference(tag, ref input, typeof(Texture)));
                    break;
                case ValueTag.Text:
                    input = start;
                    material.SetColor(name, Read<Color>(ref input, reader));
                    break;
                case ValueTag.List:
                    material.SetFloats(name, ReadNumbers(ref input, reader).ToArray());
                    break;
                case ValueTag.Record:
                    // The shape is read ahead only for its names, then the input goes back to the
                    // start of the record. "texture" is looked for first, then "r"; a record with
                    // neither is a vector.
                    var shape = reader.Shape(ref input);
                    input = start;
                    if (shape.Names("texture"))
                    {
                        // A scale that is left out stays at one, and the offset at zero, so a
                        // record with just a texture shows it unscaled.
                        var tiling = new TilingValue { scale = Vector2.One };
                        reader.Value(ref tiling, ref input);
                        material.SetTexture(name, tiling.texture);
                        material.SetTextureScale(name, tiling.scale);
                        material.SetTextureOffset(name, tiling.offset);
                    }
                    else if (shape.Names("r"))
                    {
                        material.SetColor(name, Read<Color>(ref input, reader));
                    }
                    else
                    {
                        material.SetVector(name, Read<Vector4>(ref input, reader));
                    }
                    break;
                default:
                    reader.Misfit(tag, ref input, "a value");
                    break;
            }
        }
    }

    /// <summary>
    /// Starts from default(T), so what the stored value leaves out is zero: a record with x = 1 and
    /// y = 2 read as Vector4 gives (1, 2, 0, 0).
    /// </summary>
    private static T Read<T>(ref PackedInput input, FieldReader reader) where T : struct
    {
        var value = default(T);
        reader.Value(ref value, ref input);
        return value;
    }

    /// <summary>
    /// The caller has taken the List tag, so the count comes next. An item that is no number stays
    /// in as 0, and the others keep their index.
    /// </summary>
    private static List<float> ReadNumbers(ref PackedInput input, FieldReader reader)
    {
        var numbers = new List<float>();
        for (var left = input.Count(); left > 0; left--)
            numbers.Add(Read<float>(ref input, reader));
        return numbers;
    }

    /// <summary>
    /// Unlike ReadNumbers it takes the List tag itself. Items that are no text are reported and
    /// left out, so the result may be shorter than the stored count.
    /// </summary>
    private static List<string> ReadTexts(ref PackedInput input, FieldReader reader)
    {
        var texts = new List<string>();
        var tag = input.Tag();
        if (tag != ValueTag.List)
        {
            reader.Misfit(tag, ref input, "a list of names");
            return texts;
        }
        for (var left = input.Count(); left > 0; left--)
        {
            if (input.Tag() is var item && item == ValueTag.Text)
                texts.Add(input.Text());
            else
                reader.Misfit(item, ref input, "a name");
        }
        return texts;
    }
}
