using Silk.NET.OpenGL;

namespace Brimhold.Bench;

/// <summary>A shader program made by hand, for the loops that the engine's drawing is compared with.</summary>
internal static class BareProgram
{
    public static uint Make(GL gl, string vertex, string fragment)
    {
        var program = gl.CreateProgram();
        Compile(ShaderType.VertexShader, vertex);
        Compile(ShaderType.FragmentShader, fragment);
        gl.LinkProgram(program);
        return program;

        void Compile(ShaderType type, string text)
        {
            var shader = gl.CreateShader(type);
            gl.ShaderSource(shader, text);
            gl.CompileShader(shader);
            gl.AttachShader(program, shader);
        }
    }
}
