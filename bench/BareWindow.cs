using System;
using System.Diagnostics;
using System.Globalization;
using SDL;
using Silk.NET.OpenGL;
using static SDL.SDL3;

namespace Brimhold.Bench;

/// <summary>The least that a program with a picture does: a window, a shader, one triangle. Started as a process of its own.</summary>
internal static unsafe class BareWindow
{
    public const string Option = "--bare-window";

    /// <summary>Tells the seconds from the start of the process to its first picture, as the game does.</summary>
    public static void Run()
    {
        SDL_SetHint(SDL_HINT_VIDEO_DRIVER, Environment.GetEnvironmentVariable("DISPLAY") is { Length: > 0 } ? "wayland,x11" : "offscreen");
        SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, (int)SDL_GLProfile.SDL_GL_CONTEXT_PROFILE_CORE);
        var window = SDL_CreateWindow("Bare", 720, 1280, SDL_WindowFlags.SDL_WINDOW_OPENGL);
        SDL_GL_CreateContext(window);
        var gl = GL.GetApi(name => SDL_GL_GetProcAddress(name));
        var program = BareProgram.Make(gl,
            "#version 330 core\nvoid main() { gl_Position = vec4(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? 3.0 : -1.0, 0.0, 1.0); }",
            "#version 330 core\nout vec4 color;\nvoid main() { color = vec4(1.0, 1.0, 0.0, 1.0); }");
        gl.BindVertexArray(gl.GenVertexArray());
        gl.UseProgram(program);
        gl.Clear(ClearBufferMask.ColorBufferBit);
        gl.DrawArrays(PrimitiveType.Triangles, 0, 3);
        SDL_GL_SwapWindow(window);
        gl.Finish();
        Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
            $"{(DateTime.Now - Process.GetCurrentProcess().StartTime).TotalSeconds,7:0.000} The first picture is drawn"));
    }
}
