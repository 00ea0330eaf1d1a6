/*
 * Checks the small helpers of the SDK: errors, local storage, headers, durations, dates,
 * priorities, texts, taps, network time and archives. Most tests call a helper directly and
 * compare its result. Those that need surroundings build them first: a Stage for stored values, a
 * replaced clock for taps, a UDP socket on the loopback address for time queries and a temporary
 * folder for files. The replaced clock is static and must be put back afterwards.
 */
using System;
using System.Buffers.Binary;
using System.Collections.Generic;
using System.ComponentModel;
using System.IO;
using System.Linq;
using System.Net;
using System.Net.Sockets;
using System.Text;
using System.Threading.Tasks;
using Brimhold.Engine;
using ICSharpCode.SharpZipLib.Zip;
using ORN.Base.Foundation;
using ORN.Base.Foundation.Helper;
using ORN.Core;
using ORN.Core.Error;
using ORN.Core.Language;
using ORN.Foundation.Helpers;
using ORN.Foundation.Wrappers.Helpers;
using Xunit;
using ZipHelper = ORN.Foundation.Helpers.ZipHelper;

namespace Brimhold.Sdk.Tests.Foundation;

public class HelperTests
{
    [Fact]
    public void ErrorsJoinTheirCodeWithThatOfTheirCause()
    {
        Assert.True(ORNError.Error("").IsNone());
        // Codes count as text: the empty one means no error, while "00" is an error although its
        // number is zero.
        Assert.True(ORNError.Error("00").IsOccurred());
        // The readable code joins the outer code with that of its direct cause. The "7" given
        // along with 500 appears in neither result.
        var deep = ORNError.Error("110103", "login", ORNError.Error("500", null, "7", null));
        Assert.Equal(("110103-500", "500"), (deep.GetReadableUniqueCode(), deep.GetBaseErrorCode()));
        var bare = ORNError.Error("114106");
        // Without a given cause the same object must come back on both calls, and its code reads
        // as 0 in the joined form.
        Assert.Same(bare.GetUnderlyingException(), bare.GetUnderlyingException());
        Assert.Equal("114106-0", bare.GetReadableUniqueCode());

        var none = ORNError.NoneError();
        none.GetUnderlyingException();
        // Even with a cause set, the none error must keep the plain code "0", with no second part.
        none.SetUnderlyingError(bare);
        Assert.Equal("0", none.GetReadableUniqueCode());

        var ios = ORNError.IOSError("""{"code":5,"domain":"SKErrorDomain","localizedDescription":"Cannot connect"}""")!;
        Assert.Equal(("5", "[SKErrorDomain]Cannot connect"), (ios.GetCode(), ios.GetMessage()));
        // Text that can't be parsed gives null, not an exception, so callers must check for it.
        Assert.Null(ORNError.IOSError("no JSON"));
        Assert.Null(ORNError.IOSError(""));
    }

    /// <summary>
    /// Plays a Java exception. The method names are in Java's lower-case style because the object
    /// is reached through JavaObject, under the name registered in the test.
    /// </summary>
    public sealed class NativeFailure(string? code, NativeFailure? cause)
    {
        public string? getCode() => code;
        public NativeFailure? getUnderlyingException() => cause;
    }

    [Fact]
    public void ANativeFailureWithoutACodeIsNoSuccess()
    {
        // The name must be registered before a JavaObject can be made from it.
        JavaClasses.Add("test.Failure", typeof(NativeFailure));
        using var failure = new JavaObject("test.Failure", "", new NativeFailure("12", null));
        // An empty code would read as no error, so it is replaced by -4; the cause adds 12, giving
        // "-4-12".
        Assert.Equal("-4-12", ErrorHelper.Map(failure)!.GetReadableUniqueCode());
        using var other = new JavaObject("java.util.ArrayList");
        // An object that is no failure, here a list, maps to null.
        Assert.Null(ErrorHelper.Map(other));
    }

    [Fact]
    public void StoredValuesAreAlsoFoundUnderTheirOldKeys()
    {
        using var stage = new Stage();
        const string key = "orn.sdk.test";
        var old = LocalStorage.ConversionKey(key);
        // Written past LocalStorage, straight under the converted key, as a value stored in the
        // old way would be.
        Preferences.SetInt(old, 7);
        // A stored 0 reads like a missing number, so the read below falls back to the old key and
        // finds 7.
        LocalStorage.WriteInt(key, 0);
        Assert.Equal(7, LocalStorage.ReadInt(key));
        LocalStorage.WriteBoolean(key, false);
        Assert.False(LocalStorage.ReadBoolean(key));
        LocalStorage.DeleteKey(key);
        Preferences.SetString(old, "before");
        // HasKey looks at the new key and says no, while ReadString still falls back to the old
        // one.
        Assert.Equal((false, "before"), (LocalStorage.HasKey(key), LocalStorage.ReadString(key)));
        LocalStorage.WriteLong(key, -5);
        // A long is kept as text, so reading it as a string gives "-5".
        Assert.Equal(("-5", -5L), (LocalStorage.ReadString(key), LocalStorage.ReadLong(key)));
        LocalStorage.DeleteKey(key);
        // By now "before" is no longer found under the old key either, so the reads end at their
        // types' defaults.
        Assert.Equal(("", 0L, 0, false), (LocalStorage.ReadString(key), LocalStorage.ReadLong(key), LocalStorage.ReadInt(key), LocalStorage.ReadBoolean(key)));
    }

    [Fact]
    public void HeadersAreOneWhateverTheirCase()
    {
        var headers = new HTTPIgnoreCaseHeader();
        headers.AddHeader("Date", "1");
        // The later spelling replaces the earlier one along with the value; two entries would show
        // as two pairs in the text.
        headers.AddHeader("date", "2");
        Assert.Equal("date:2 | ", headers.ToString());
        Assert.Equal(("2", ""), (headers.GetValue("DATE"), headers.GetValue("Digest")));
        // The given set replaces what was there, and names differing only in case fall together,
        // with the last value winning.
        headers.SetHeaders(new Dictionary<string, string> { ["A"] = "1", ["a"] = "2" });
        Assert.Equal("2", Assert.Single(headers.GetHeaders()).Value);
        Assert.True(headers.Remove("a") && headers.Remove("a") && !headers.Remove("a") && headers.IsNullOrEmpty());
    }

    /// <summary>
    /// The unit is the largest one present, from 0 for days over weeks and months to 3 for years,
    /// and the number is that part's count. P2W3D therefore gives unit 1 and number 2, while
    /// ToString still returns the whole text.
    /// </summary>
    [Theory]
    [InlineData("P1Y2M", 3, 1u)]
    [InlineData("P3M", 2, 3u)]
    [InlineData("P2W3D", 1, 2u)]
    [InlineData("P7DT12H30M5S", 0, 7u)]
    public void DurationsAreReadAndWritten(string text, int unit, uint number)
    {
        var duration = Duration.Parse(text);
        Assert.Equal((unit, number, text), (duration.GetUnit(), duration.GetNumberOfUnit(), duration.ToString()));
        Assert.Equal(duration, TypeDescriptor.GetConverter(typeof(Duration)).ConvertFrom(text));
    }

    /// <summary>
    /// Refused are texts without a part, a T with no time after it, units out of order, a number
    /// beyond uint and a trailing line break, which a regular expression ending in $ would let
    /// through. Overflow must surface as FormatException as well.
    /// </summary>
    [Theory]
    [InlineData("")]
    [InlineData("P")]
    [InlineData("PT")]
    [InlineData("P1D1W")]
    [InlineData("P99999999999D")]
    [InlineData("P1D\n")]
    public void OtherTextsAreNoDurations(string text) => Assert.Throws<FormatException>(() => Duration.Parse(text));

    [Fact]
    public void DatesFollowThePlayersClockOnce()
    {
        // Noon is built in the machine's own time zone, so the expected hour is 12 wherever the
        // test runs. A second conversion would shift it.
        var noon = new DateTimeOffset(new DateTime(2026, 7, 1, 12, 0, 0, DateTimeKind.Local)).ToUnixTimeSeconds();
        Assert.Equal(12, DateTimeHelper.GetDateTimeFromTimeStamp(noon).Hour);
        Assert.Equal("7/1/2026 12:00 PM", DateTimeHelper.ToDefaultString(DateTimeHelper.GetDateTimeFromTimeStamp(noon), "g"));
        // Eastern time is a fixed five hours behind UTC: 04:00 in July gives 23:00 of the day
        // before, with no daylight saving.
        Assert.Equal(new DateTime(2026, 6, 30, 23, 0, 0), DateTimeHelper.ConvertToESTDateTime(new DateTime(2026, 7, 1, 4, 0, 0, DateTimeKind.Utc)));
        var now = DateTimeHelper.GetNowTimeStamp();
        Assert.True(DateTimeHelper.IsExceedOneNaturalDay(now - 86400) && !DateTimeHelper.IsExceedOneNaturalDay(now + 86400 * 40));
        // Neither the same day nor a day three days back counts as the morrow.
        Assert.False(DateTimeHelper.IsMorrow(now) || DateTimeHelper.IsMorrow(now - 3 * 86400));
    }

    [Fact]
    public void TheStrongestSourceDecides()
    {
        var value = new PriorityValue<string>();
        Assert.Null(value.GetValue());
        value.SetNetworkValue("a");
        // Set later, yet weaker: the network's value still wins, so priority decides and not the
        // order of the calls.
        value.SetCodeDefaultValue("b");
        Assert.Equal("a", value.GetValue());
        // 30 is the level of the network's value; once it is removed, the code's default shows
        // through.
        value.RemoveValue(30);
        Assert.Equal("b", value.GetValue());
        // A null that was set counts as a value and hides the weaker "b".
        value.SetUserCustomerValue(null);
        Assert.Null(value.GetValue());
    }

    [Fact]
    public void SmallTexts()
    {
        var pieces = new List<string>();
        // Ten characters in fours give 4, 4 and 2. An exact multiple leaves no empty piece at the
        // end, but an empty text still yields one empty piece.
        StringHelper.CutOff("abcdefghij", 4, pieces.Add);
        StringHelper.CutOff("abcdefgh", 4, pieces.Add);
        StringHelper.CutOff("", 4, pieces.Add);
        Assert.Equal(["abcd", "efgh", "ij", "abcd", "efgh", ""], pieces);
        Assert.Equal("1,,3", ArraysHelper.PrintString<int?>([1, null, 3]));
        // The first number of the address sits in the highest eight bits, so 10 shifted by 24,
        // plus 1, reads 10.0.0.1.
        Assert.Equal(("0.0.0.0", "10.0.0.1"), (IPHelper.LongToIp(0), IPHelper.LongToIp((10L << 24) + 1)));
        Assert.True(StringHelper.IsColorString("#a0B1c2") && StringHelper.IsColorString("#a0B1c2D3") && !StringHelper.IsColorString("#a0B1c2D"));
        // A region in the code is matched by its language, whereas the bare "ES", the unlisted and
        // the empty code all end at English.
        string[] regions = ["zh-Hant", "es-co", "ES", "pt-br", ""];
        Assert.Equal(["zh-TW", "es", "en", "en", "en"], regions.Select(ORNLanguageAdapter.GetLanguageRegionCode));
        // Pins the numbers of the enum at its start, middle and end, so that inserting or
        // reordering a member is noticed.
        Assert.Equal((1, 9, 41), ((int)ORNLocaleIdentifier.ar, (int)ORNLocaleIdentifier.en, (int)ORNLocaleIdentifier.zh_TW));
    }

    [Fact]
    public void ASecondTapCountsWhenTheClockHasMovedOnOrBack()
    {
        long clock = 10_900;
        ORNSDKContext.GetNowTimeStampMillisecondAction = () => clock;
        try
        {
            var taps = 0;
            var listener = new AgainstShakeClickListener(() => taps++);
            // The gaps are 600 and 500 milliseconds, then four seconds backwards. One tap of the
            // four is lost to haste; a clock set back must not block the button.
            foreach (var at in (long[])[10_900, 11_500, 12_000, 8_000])
            {
                clock = at;
                listener.OnClick();
            }
            Assert.Equal(3, taps);
        }
        finally
        {
            // The clock is static: left in place, it would freeze the time for later tests.
            ORNSDKContext.GetNowTimeStampMillisecondAction = null;
        }
    }

    [Fact]
    public async Task ATimeServerIsAskedForTheTime()
    {
        // Port 0 lets the system pick a free one, so parallel runs don't collide.
        using var server = new UdpClient(new IPEndPoint(IPAddress.Loopback, 0));
        var port = ((IPEndPoint)server.Client.LocalEndPoint!).Port;
        // GetTimestamp blocks until the answer comes, so it runs on another thread while this one
        // plays the server.
        var asking = Task.Run(() => NTPServerHelper.GetTimestamp("127.0.0.1", port, 10_000), TestContext.Current.CancellationToken);
        var request = await server.ReceiveAsync(TestContext.Current.CancellationToken);
        // An NTP packet has 48 bytes; 0x1B holds version 3 and mode 3, a client's question.
        Assert.Equal((48, 0x1B), (request.Buffer.Length, request.Buffer[0]));
        var answer = new byte[48];
        (answer[0], answer[1]) = (0x1C, 2);
        // Bytes 40 to 47 hold the time of sending. Its seconds count from 1900, and 0x83AA7E80 of
        // them lead to 1970, so this is three seconds into Unix time.
        BinaryPrimitives.WriteUInt32BigEndian(answer.AsSpan(40), 0x83AA7E80 + 3);
        // The fraction is in units of 1/2^32 second: 0x80000000 is one half, which makes 3500
        // milliseconds in all.
        BinaryPrimitives.WriteUInt32BigEndian(answer.AsSpan(44), 0x80000000);
        await server.SendAsync(answer, request.RemoteEndPoint, TestContext.Current.CancellationToken);
        Assert.Equal(3500, await asking);
        // The socket is still open but nobody answers, so the 50 milliseconds run out.
        Assert.Throws<SocketException>(() => NTPServerHelper.GetTimestamp("127.0.0.1", port, 50));
    }

    [Theory]
    [InlineData(0x1B, 2, 1)] // a client's question
    [InlineData(0x1C, 0, 1)] // "Go away"
    [InlineData(0x1C, 16, 1)] // has no time itself
    [InlineData(0x1C, 2, 0)] // 1900
    public async Task WhatIsNoTimeIsNotBelieved(byte mode, byte stratum, byte time)
    {
        using var server = new UdpClient(new IPEndPoint(IPAddress.Loopback, 0));
        var port = ((IPEndPoint)server.Client.LocalEndPoint!).Port;
        var asking = Task.Run(() => NTPServerHelper.GetTimestamp("127.0.0.1", port, 10_000), TestContext.Current.CancellationToken);
        var request = await server.ReceiveAsync(TestContext.Current.CancellationToken);
        // One field is spoiled per row and the others stay valid. The time fills the highest byte
        // of the seconds, so 1 is enough to make it non-zero.
        var answer = new byte[48];
        (answer[0], answer[1], answer[40]) = (mode, stratum, time);
        await server.SendAsync(answer, request.RemoteEndPoint, TestContext.Current.CancellationToken);
        await Assert.ThrowsAsync<InvalidDataException>(() => asking);
    }

    [Fact]
    public void AnArchiveHoldsTheFilesSideBySide()
    {
        var folder = Directory.CreateTempSubdirectory("brimhold-test-").FullName;
        Directory.CreateDirectory(folder + "/in/sub");
        File.WriteAllText(folder + "/in/a.txt", "A");
        File.WriteAllText(folder + "/in/sub/b.txt", "B");
        foreach (var password in (string?[])[null, "secret"])
        {
            // The second round writes over the archive of the first, now with a password.
            Assert.True(ZipHelper.CreateZip(folder + "/in", folder + "/out.zip", password));
            using var zip = new ZipFile(folder + "/out.zip") { Password = password };
            string Read(string name) => new StreamReader(zip.GetInputStream(zip.GetEntry(name)), Encoding.UTF8).ReadToEnd();
            // The file from "sub" is found as plain "b.txt", and the count of 2 shows that folders
            // get no entry of their own.
            Assert.Equal((2L, "A", "B"), (zip.Count, Read("a.txt"), Read("b.txt")));
        }
        // A target folder that doesn't exist gives false instead of an exception.
        Assert.False(ZipHelper.CreateZip(folder + "/in", folder + "/missing/out.zip", null));
        Assert.True(DirectoryHelper.CopyFolder(folder + "/in", folder + "/copy", "*.txt") && DirectoryHelper.ContainFiles(folder + "/copy", "a.*"));
        Assert.False(DirectoryHelper.CopyFolder(folder + "/none", folder + "/copy", "*"));
        Directory.Delete(folder, true);
    }
}
