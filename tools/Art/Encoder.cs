using System;
using System.ComponentModel;
using System.Diagnostics;
using System.IO;

namespace Brimhold.Art;

/// <summary>Lets ffmpeg turn plain samples and pictures into small files. Without it the files that are there stay as they are.</summary>
internal static class Encoder
{
    private const string Exact = "-map_metadata -1 -fflags +bitexact -flags:a +bitexact -flags:v +bitexact";

    public const int Rate = 44100;

    /// <summary>Writes an Ogg Vorbis file.</summary>
    public static void Sound(string path, float[] samples, int channels = 1) =>
        Run($"-f f32le -ar {Rate} -ac {channels} -i - -c:a libvorbis -q:a 1 {Exact} \"{path}\"", input =>
        {
            var writer = new BinaryWriter(input);
            foreach (var sample in samples)
                writer.Write(sample);
            writer.Flush();
        });

    /// <summary>Writes a WebM film with the sound of another file.</summary>
    /// <param name="frames">Writes all pictures, four bytes for each pixel.</param>
    public static void Film(string path, int width, int height, int rate, string sound, Action<Stream> frames) =>
        Run($"-f rawvideo -pix_fmt rgba -s {width}x{height} -r {rate} -i - -i \"{sound}\" -shortest -c:v libvpx-vp9 -b:v 0 -crf 34 -row-mt 0 -threads 1 "
            + $"-pix_fmt yuv420p -c:a libvorbis -q:a 1 {Exact} \"{path}\"", frames);

    private static void Run(string arguments, Action<Stream> write)
    {
        try
        {
            using var process = Process.Start(new ProcessStartInfo("ffmpeg", "-v error -y " + arguments) { RedirectStandardInput = true })!;
            write(process.StandardInput.BaseStream);
            process.StandardInput.Close();
            process.WaitForExit();
        }
        catch (Win32Exception)
        {
            Console.Error.WriteLine("Sounds and films stay as they are: there is no ffmpeg");
        }
    }
}
