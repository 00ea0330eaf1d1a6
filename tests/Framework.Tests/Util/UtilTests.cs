using System;
using System.Collections.Generic;
using System.Linq;
using System.Runtime.InteropServices;
using Brimhold.Engine;
using Quarn.Base;
using Quarn.Runtime.Util;
using Xunit;
using Helper = Quarn.Runtime.Util.Util;

namespace Brimhold.Framework.Tests.Util;

public class UtilTests
{
    [Theory]
    [InlineData(0, "00:00")]
    [InlineData(59, "00:59")]
    [InlineData(3599, "59:59")]
    [InlineData(3600, "01:00:00")]
    [InlineData(36000, "10:00:00")]
    [InlineData(90061, "1d 01:01:01")]
    [InlineData(172800, "2d 00:00")]
    public void SecToString(int seconds, string text) => Assert.Equal(text, Helper.SecToString(seconds));

    [Fact]
    public void NumbersComeFromAnything()
    {
        Assert.Equal((12, 2, 4, 1, 0), (Helper.Int(" +12 "), Helper.Int(2.5), Helper.Int(3.5f), Helper.Int(true), Helper.Int(null)));
        Assert.Equal((-5_000_000_000, 4), (Helper.Long("-5000000000"), Helper.Long(4.4)));
        Assert.Equal((0.12f, 2.35f, 1.5f), (Helper.Float(0.125), Helper.Float(2.345678), Helper.Float("1.5")));
        Assert.Throws<FormatException>(() => Helper.Int("1.5"));
        Assert.Throws<OverflowException>(() => Helper.Int(3e9));
    }

    [Theory]
    [InlineData("", false, true)]
    [InlineData("0123", true, true)]
    [InlineData("٣½", true, false)]
    [InlineData("1 2", false, false)]
    public void DigitTests(string text, bool numeric, bool number) =>
        Assert.Equal((numeric, number), (Helper.IsNumeric(text), Helper.IsNumber(text)));

    [Fact]
    public void Texts()
    {
        Assert.Equal(("c", "ab", ""), (Helper.Uid("a_b_c"), Helper.Uid("ab"), Helper.Uid("a_")));
        Assert.Equal("w6TCog==", Helper.EncodeUTF_8("ä¢"));
        Assert.Equal("ä¢", Helper.DecodeUTF_8("w6TCog=="));
        Assert.Equal("900150983cd24fb0d6963f7d28e17f72", Helper.GetMd5Hash("abc"));
    }

    [Fact]
    public void TheContentsAddressLeadsBackToItsFolder()
    {
        using var stage = new Stage();
        stage.Host.Dispose();
        using var host = new EngineHost(new HostOptions { Graphics = false, DataFolder = stage.DataFolder, ContentFolder = "/games/C# 100%/content" });
        Assert.Equal(Folders.PackagedContent, Helper.AppContentDataUri.LocalPath);
    }

    [Fact]
    public void Points()
    {
        var start = new Vector3(1, 1, 1);
        var end = new Vector3(1, 5, 1);
        Assert.Equal(new Vector3(1, 2, 1), Helper.GetBetweenPoint(start, end, 0.25f));
        Assert.Equal(start, Helper.GetBetweenPoint(start, start, 7));
        Assert.Equal(new Vector3(1, -2, 1), Helper.GetBetweenPointDistance(start, end, -3));
        Assert.True(Helper.Compare(start, new Vector3(1.5f, 0.5f, 1), 0.5f));
        Assert.False(Helper.Compare(start, new Vector3(1, 1, 1.75f), 0.5f));
    }

    [StructLayout(LayoutKind.Sequential, Pack = 1)]
    private struct Head
    {
        public byte Kind;
        public int Length;
    }

    [Fact]
    public void StructuresAreTheirBytes()
    {
        var bytes = Helper.StructToBytes(new Head { Kind = 7, Length = 0x01020304 });
        Assert.Equal([7, 4, 3, 2, 1], bytes);
        Assert.Equal(0x01020304, Helper.BytesToStuct<Head>([.. bytes, 9]).Length);
        Assert.Equal(0, Helper.BytesToStuct<Head>(bytes[..4]).Kind);
        Assert.Null(Helper.BytesToStuct(bytes[..4], typeof(Head)));
    }

    [Theory]
    [InlineData(0, 3)]
    [InlineData(8, 11)]
    [InlineData(7199369, 7199369)]
    [InlineData(7199370, 7199371)]
    public void GetPrime(int min, int prime) => Assert.Equal(prime, HashHelpers.GetPrime(min));

    [Theory]
    [InlineData(3, 7)]
    [InlineData(1_500_000_000, HashHelpers.MaxPrimeArrayLength)]
    public void ExpandPrime(int size, int prime) => Assert.Equal(prime, HashHelpers.ExpandPrime(size));

    [Flags]
    private enum Wide : long
    {
        A = 1,
        B = 2,
        High = 1L << 40,
    }

    [Fact]
    public void Flags()
    {
        var flags = Wide.A | Wide.High;
        Assert.True(FlagsHelper.IsSet(flags, Wide.High | Wide.B));
        Assert.False(FlagsHelper.IsSet(flags, Wide.B));
        FlagsHelper.Set(ref flags, Wide.B);
        FlagsHelper.UnSet(ref flags, Wide.A | Wide.High);
        Assert.Equal(Wide.B, flags);
        var days = AttributeTargets.Class;
        FlagsHelper.Set(ref days, AttributeTargets.Field);
        Assert.Equal(AttributeTargets.Class | AttributeTargets.Field, days);
    }

    private class MarkAttribute : Attribute;

    private sealed class OtherMarkAttribute : MarkAttribute;

    private sealed class Marked
    {
        [OtherMark] public static int One = 1;
        [Mark] private int two = 2;

        public int Sum => One + two;
    }

    [Fact]
    public void FieldQueriesSeePrivateAndStaticFieldsAndExactMarks()
    {
        var marks = new List<string>();
        var fields = AssemblyHelper.GetFields(typeof(Marked));
        foreach (var field in fields)
            marks.Add(field.Name + (AssemblyHelper.GetCustomAttribute<MarkAttribute>(field) == null ? "" : "*"));
        Assert.Equal(["One", "two*"], marks.Order());
        Assert.Same(fields, AssemblyHelper.GetFields(null));
        Assert.Empty(fields);
        Assert.Equal(3, new Marked().Sum);
    }

    [Fact]
    public void TheSharedBuilderComesBackEmptyUnlessTooLargeIsWanted()
    {
        var first = StringBuilderCache.Acquire(360).Append("x");
        Assert.Same(first, StringBuilderCache.Acquire(1));
        Assert.Equal(0, first.Length);
        Assert.NotSame(first, StringBuilderCache.Acquire(361));
    }

    [Fact]
    public void CollectionFaultsAreReportedNotThrown()
    {
        using var log = new LogLines();
        ThrowHelper.ThrowArgumentOutOfRangeException();
        ThrowHelper.ThrowArgumentOutOfRangeException(ExceptionArgument.startIndex, ExceptionResource.ArgumentOutOfRange_Index);
        ThrowHelper.ThrowArgumentNullException(ExceptionArgument.collection);
        ThrowHelper.ThrowInvalidOperationException(ExceptionResource.LinkedListEmpty);
        ThrowHelper.ThrowArgumentException(ExceptionResource.Argument_InvalidOffLen);
        Assert.Equal(
            [
                "Error ~~~~ThrowArgumentOutOfRangeException",
                "Error ~~~~ThrowArgumentOutOfRangeException:startIndex,ArgumentOutOfRange_Index",
                "Error ~~~~ThrowArgumentNullException:collection",
                "Error ~~~~ThrowInvalidOperationException:LinkedListEmpty",
                "Error ~~~~ThrowArgumentException:Argument_InvalidOffLen",
            ],
            log.WithKinds);
    }
}
