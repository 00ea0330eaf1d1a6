using System.IO;
using Brimhold.Engine;

namespace Brimhold.Bench;

/// <summary>What it costs to set a preference and save after each one, beside writing the value to a file and renaming it.</summary>
public static class StorageBench
{
    public static void Run()
    {
        string folder = Directory.CreateTempSubdirectory("brimhold-bench-").FullName;
        using (new EngineHost(new HostOptions { Graphics = false, DataFolder = folder }))
        {
            string large = new('x', 300_000), file = Path.Combine(folder, "plain");
            int count = 0;
            Preferences.SetString("large", large);
            Measure.Ratio("100 small values, with a large one among the preferences",
                () =>
                {
                    for (int i = 0; i < 100; i++)
                    {
                        Preferences.SetInt("small", count++);
                        Preferences.Save();
                    }
                },
                () =>
                {
                    for (int i = 0; i < 100; i++) Write(file, $"{count++}");
                });
            Measure.Ratio("10 values of 300 kB",
                () =>
                {
                    for (int i = 0; i < 10; i++)
                    {
                        Preferences.SetString("large", large + count++);
                        Preferences.Save();
                    }
                },
                () =>
                {
                    for (int i = 0; i < 10; i++) Write(file, large + count++);
                });
        }
        Directory.Delete(folder, true);
    }

    private static void Write(string file, string text)
    {
        File.WriteAllText(file + ".new", text);
        File.Move(file + ".new", file, true);
    }
}
