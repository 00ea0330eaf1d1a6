using System;
using System.IO;
using System.Runtime.InteropServices;
using System.Threading.Tasks;
using Brimhold.Engine;
using Brimhold.Game.Startup;
using Brimhold.Realm.Services;
using Plateform;

namespace Brimhold.Desktop;

internal static class Program
{
    private static int Main(string[] arguments)
    {
        NativeHeap.KeepSmall();
        Options options;
        try
        {
            options = Options.Parse(arguments);
        }
        catch (FormatException e)
        {
            Console.Error.WriteLine(e.Message);
            Console.Error.WriteLine(Options.Usage);
            return 2;
        }
        // A player is told what concerns him; the steps of a start are for those who measure it.
        EngineLog.ShowsPlainLines = options.Times;
        if (options.Times)
        {
            Console.SetOut(new TimedWriter(Console.Out));
            Console.WriteLine("The runtime has started");
        }
        DataClaim? claim;
        try
        {
            claim = DataClaim.Take(Folders.Data);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Console.Error.WriteLine($"Brimhold can't keep its data in {Folders.Data}: {e.Message}");
            return 6;
        }
        if (claim is null)
        {
            Console.Error.WriteLine($"Brimhold is running already with the data in {Folders.Data}");
            return 3;
        }
        using (claim)
            return Play(options);
    }

    private static int Play(Options options)
    {
        // The log is what a player sends, so it tells what has ended his game, too.
        AppDomain.CurrentDomain.UnhandledException += static (_, e) => EngineLog.Exception((Exception)e.ExceptionObject, "the game");
        TaskScheduler.UnobservedTaskException += static (_, e) => EngineLog.Exception(e.Exception, "a task that nobody awaits");
        using var realm = RealmLink.Open(options);
        DemoConfig.InMainlandChina = options.OwnRealm.Age.Is != KnownAge.None;
        try
        {
            using var host = new EngineHost(new HostOptions
            {
                Width = options.Width,
                Height = options.Height,
                Icon = ReadIcon(),
                IsScripted = options.InputFile is not null || options.Shots.Count > 0,
                FirstScene = FirstScene.Name,
            });
            EngineLog.Write("The window is open");
            return Run(host, options);
        }
        catch (GraphicsUnavailableException e)
        {
            Console.Error.WriteLine(e.Message);
            return 4;
        }
    }

    private static byte[] ReadIcon()
    {
        using var icon = typeof(Program).Assembly.GetManifestResourceStream("Icon.png")!;
        var bytes = new byte[icon.Length];
        icon.ReadExactly(bytes);
        return bytes;
    }

    private static int Run(EngineHost host, Options options)
    {
        if (SceneManager.LoadAsync(FirstScene.Name) is not { } scene)
            return 5;
        if (options.InputFile is { } input)
            InputScript.Play(input);
        // Ctrl+C and the end of the session end the game as its window's button does, with all that it keeps written.
        void End(PosixSignalContext signal)
        {
            signal.Cancel = true;
            host.Quit();
        }
        using var interrupted = PosixSignalRegistration.Create(PosixSignal.SIGINT, End);
        using var terminated = PosixSignalRegistration.Create(PosixSignal.SIGTERM, End);
        using var hungUp = PosixSignalRegistration.Create(PosixSignal.SIGHUP, End); // its terminal was closed
        var nextShot = 0;
        var sceneFrames = 0;
        host.FrameFinished += () =>
        {
            // The clock of the input script, so that a slow machine shows the same pictures later.
            var now = Time.UnscaledTime;
            // The scene comes between two frames, so it is seen in the next one.
            if (scene.IsDone && ++sceneFrames == 2)
            {
                EngineLog.Write("The first picture is drawn");
                Rehearsal.Begin();
            }
            for (; nextShot < options.Shots.Count && options.Shots[nextShot].Seconds <= now; nextShot++)
                Save(host.ReadFrame(), options.Shots[nextShot].File);
            if (options.QuitAfter <= now)
                host.Quit();
        };
        return host.Run();
    }

    private static void Save(Picture? picture, string file)
    {
        try
        {
            picture?.SavePng(file);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            EngineLog.Error($"The picture {file} can't be written: {e.Message}");
        }
    }
}
