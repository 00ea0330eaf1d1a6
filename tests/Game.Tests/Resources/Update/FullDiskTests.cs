using System;
using System.Diagnostics;
using System.Linq;
using Brimhold.Toolkit.Resources;
using Xunit;

namespace Brimhold.Game.Tests.Resources;

public class FullDiskTests
{
    [Theory]
    [InlineData(2, 2_000_000)] // the disk fills in the middle of a file
    [InlineData(250, 4_000)] // or with many small ones, when they are unpacked or recorded
    public void AnUpdateThatFindsNoRoomIsFinishedWhenThereIsSome(int count, int length)
    {
        var names = Enumerable.Range(0, count).ToArray();
        using var stage = new UpdateStage(names.ToDictionary(i => $"f{i}/Text{i}.txt", _ => "old"));
        stage.Release(names.ToDictionary(i => $"f{i}/Text{i}.txt", i => $"new {i} {Convert.ToBase64String(RandomBytes(length))}"));
        stage.Client.Dispose();
        if (!Mount("-t", "tmpfs", "-o", "size=1m", "tmpfs", stage.Data))
            Assert.Skip("A small disk can only be made by root");
        try
        {
            stage.Restart();
            for (var attempt = 0; attempt < 2; attempt++)
            {
                Assert.InRange(stage.Client.Update(), UpdateEventType.ASSET_ERROR_CHECK, UpdateEventType.ASSET_ERROR_INSTALL);
                Assert.Equal(UpdateFault.Storage, stage.Client.Files.GetAssetsFileFault());
            }

            Assert.True(Mount("-o", "remount,size=64m", stage.Data));
            Assert.Equal(UpdateEventType.ASSET_CHECK_FINISH, stage.Client.Update());
            stage.Restart();
            Assert.All(names, i => Assert.StartsWith($"new {i} ", stage.Client.Read($"f{i}.bundle", $"Text{i}")));
        }
        finally
        {
            stage.Client.Dispose();
            // Also when somebody still has a file there for a moment.
            Run("umount", "--lazy", stage.Data);
        }
    }

    private static bool Mount(params string[] arguments) => Run("mount", arguments);

    private static bool Run(string program, params string[] arguments)
    {
        try
        {
            using var process = Process.Start(new ProcessStartInfo(program, arguments) { RedirectStandardError = true })!;
            process.WaitForExit();
            return process.ExitCode == 0;
        }
        catch (System.ComponentModel.Win32Exception)
        {
            return false;
        }
    }

    private static byte[] RandomBytes(int length)
    {
        var bytes = new byte[length];
        Random.Shared.NextBytes(bytes);
        return bytes;
    }
}
