using System;
using Brimhold.Engine;
using Brimhold.Framework.Tests.Logging;
using Quarn.Runtime.Assertions;
using Quarn.Runtime.Assertions.Comparers;
using Xunit;
using Check = Quarn.Runtime.Assert;

namespace Brimhold.Framework.Tests.Util;

public class AssertionTests
{
    private static string Logged(Action checks)
    {
        using var log = new FrameworkLog();
        checks();
        return string.Join('|', log.All).Replace(Environment.NewLine, "/").Replace("ERROR 【Quarn Assert】", "");
    }

    [Fact]
    public void FailedChecksAreWordedAndTheProgramGoesOn()
    {
        Assert.Equal(" Assertion failure. Value was False/Expected: True", Logged(() => Check.IsTrue(false)));
        Assert.Equal("at 5 Assertion failure. Value was True/Expected: False", Logged(() => Check.IsFalse(true, "at {0}", 5)));
        Assert.Equal("{x} Assertion failure. Value was not Null/Expected: Value was Null", Logged(() => Check.IsNull("a", "{x}")));
        Assert.Equal("7 Assertion failure. Value was Null/Expected: Value was not Null", Logged(() => Check.IsNotNull(null, (object)7)));
        Assert.Equal(" Assertion failure. Values are not equal./Expected: 2 == 1", Logged(() => Check.AreEqual(1, 2)));
        Assert.Equal(" Assertion failure. Values are equal./Expected: 1 != 1", Logged(() => Check.AreNotEqual(1, 1)));
        Assert.Equal(" Assertion failure. Values are not equal./Expected: 1.1 == 1", Logged(() => Check.AreApproximatelyEqual(1, 1.1f, 0.05f)));
    }

    [Fact]
    public void GoodChecksSayNothing() => Assert.Equal("", Logged(() =>
    {
        Check.IsTrue(true);
        Check.IsNotNull("");
        Check.AreEqual("a", string.Concat("a"));
        Check.AreEqual("A", "a", StringComparer.OrdinalIgnoreCase);
        Check.AreNotEqual((byte)1, (byte)2);
        Check.AreApproximatelyEqual(1, 1.000009f);
        Check.AreNotApproximatelyEqual(1, 1.00002f);
    }));

    [Fact]
    public void ADestroyedObjectEqualsNullButIsNoNullReference()
    {
        using var stage = new Stage();
        var destroyed = new GameObject("gone");
        EngineObject.DestroyNow(destroyed);
        Assert.Equal("", Logged(() => Check.AreEqual(null, destroyed)));
        Assert.Contains("was not Null", Logged(() => Check.IsNull(destroyed, "")));
    }

    [Fact]
    public void FloatComparerHasTwoKindsOfTolerance()
    {
        var relative = new FloatComparer(0.01f, true);
        Assert.True(relative.Equals(100, 100.5f) && relative.Equals(0, 0) && !relative.Equals(1, 1.1f));
        Assert.False(new FloatComparer(0.01f).Equals(100, 100.5f));
        Assert.Equal(relative.GetHashCode(1), relative.GetHashCode(2));
    }

    [Fact]
    public void RaisingIsAStepOfItsOwn()
    {
        Assert.Equal("\uFFFD\uFFFDQuarn Assert\uFFFD\uFFFD \nbad", Assert.Throws<AssertionException>(() => Check.ThrowException("bad", (string?)null)).Message);
        var raised = Assert.Throws<FormatException>(() => Check.ThrowException("bad", new FormatException("cause")));
        Assert.Equal(("<----", true), (raised.InnerException!.Message, raised.Message.StartsWith("\n【Quarn Assert】") && raised.Message.EndsWith("\nbad")));
    }
}
