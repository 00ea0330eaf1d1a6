/*
 * Builds the GLSL text that ShaderProgram.Compile gets, once for each stage. Compose writes the
 * defines first, then the engine's part and the pass's own text; in between, AppendInstanced gives
 * the vertex stage access to the values of each copy. Both stages of a program need the same
 * keywords and flags, or their shared declarations may not match.
 */
using System.Text;

namespace Brimhold.Engine;

/// <summary>Puts together the GLSL of one stage: keywords, the engine's own part, values of each copy, the pass's text.</summary>
internal static class ShaderSource
{
    private static readonly string enginePart = Shader.ReadResource("engine.glsl")!;

    public static string Compose(ShaderText text, int pass, ulong keywords, int stride, bool grouped, bool faces, bool vertex)
    {
        // GLSL wants the version before everything else but comments and blanks.
        var source = new StringBuilder("#version 330 core\n");
        source.Append(vertex ? "#define VERTEX 1\n" : "#define FRAGMENT 1\n");
        if (SoftwareRenderer.IsActive)
            source.Append("#define SOFTWARE 1\n");
        // Defined either way, so that a pass can write FACE before a value between the stages; it
        // becomes flat or vanishes.
        source.Append(faces ? "#define FACE flat\n" : "#define FACE\n");
        if (grouped)
            source.Append("#define GROUPED 1\n");
        for (var i = 0; i < text.Keywords.Count; i++)
        {
            // Bit i stands for the keyword at index i, as in Shader.KeywordBit: a mask of 5
            // defines the first and the third.
            if ((keywords >> i & 1) != 0)
                source.Append("#define ").Append(text.Keywords[i]).Append(" 1\n");
        }
        source.Append(enginePart);
        // Has to precede the pass's text, where the property names are to be replaced.
        if (vertex && stride > 0)
            AppendInstanced(source, text, stride);
        source.Append(vertex ? text.Passes[pass].Vertex : text.Passes[pass].Fragment);
        return source.ToString();
    }

    // The vertex stage reads a value of its copy under the property's own name, and as raw bits under that name with "Bits".
    private static void AppendInstanced(StringBuilder source, ShaderText text, int stride)
    {
        source.Append("uniform usamplerBuffer _CopyValues;\nuniform int _FirstValue;\n");
        // With a stride of 5 and _FirstValue 100, slot 4 of copy 2 is texel 100 + 2 * 5 + 4 = 114.
        source.Append("uvec4 instanceBits(int slot) { return texelFetch(_CopyValues, _FirstValue + copyNumber * ")
            .Append(stride).Append(" + slot); }\nvec4 instanceValue(int slot) { return uintBitsToFloat(instanceBits(slot)); }\n");
        foreach (var property in text.Properties)
        {
            if (!property.Instanced)
                continue;
            // Slots were given out by the Shader constructor: a matrix takes four, one for each
            // column, so a colour after it lies at 4.
            var slot = property.CopySlot;
            source.Append("#define ").Append(property.Name).Append(property.Kind switch
            {
                PropertyKind.Matrix => $" mat4(instanceValue({slot}), instanceValue({slot + 1}), instanceValue({slot + 2}), instanceValue({slot + 3}))\n",
                PropertyKind.Color or PropertyKind.Vector => $" instanceValue({slot})\n",
                _ => $" instanceValue({slot}).x\n",
            });
            source.Append("#define ").Append(property.Name).Append("Bits(column) instanceBits(").Append(slot).Append(" + (column))\n");
        }
    }
}
