using System;
using System.Collections.Generic;
using System.Text;
using Brimhold.Engine;
using Quarn.Runtime.Assertions;
using Quarn.Runtime.Assertions.Comparers;

namespace Quarn.Runtime;

/// <summary>
/// Checks that are logged as errors when they fail; the program goes on. Each can carry a message of the caller's: a format text
/// with its arguments, or an object whose text it is. Engine objects are compared as the engine does, so a destroyed one equals null.
/// </summary>
public static class Assert
{
    private static readonly StringBuilder userMsgStringBuilder = new();

    public static void IsTrue(bool condition) => IsTrue(condition, null);

    public static void IsTrue(bool condition, string? format, params object?[] args)
    {
        if (!condition)
            Fail(AssertionMessageUtil.BooleanFailureMessage(true), format, args);
    }

    public static void IsTrue(bool condition, object? e)
    {
        if (!condition)
            Fail(AssertionMessageUtil.BooleanFailureMessage(true), e);
    }

    public static void IsFalse(bool condition) => IsFalse(condition, null);

    public static void IsFalse(bool condition, string? format, params object?[] args)
    {
        if (condition)
            Fail(AssertionMessageUtil.BooleanFailureMessage(false), format, args);
    }

    public static void IsFalse(bool condition, object? e)
    {
        if (condition)
            Fail(AssertionMessageUtil.BooleanFailureMessage(false), e);
    }

    /// <summary>Looks at the reference alone: a destroyed engine object is not null here.</summary>
    public static void IsNull(object? value, string? format, params object?[] args)
    {
        if (value is not null)
            Fail(AssertionMessageUtil.NullFailureMessage(value, true), format, args);
    }

    /// <inheritdoc cref="IsNull(object?, string?, object?[])"/>
    public static void IsNull(object? value, object? e)
    {
        if (value is not null)
            Fail(AssertionMessageUtil.NullFailureMessage(value, true), e);
    }

    /// <inheritdoc cref="IsNull(object?, string?, object?[])"/>
    public static void IsNotNull(object? value) => IsNotNull(value, null);

    /// <inheritdoc cref="IsNull(object?, string?, object?[])"/>
    public static void IsNotNull(object? value, string? format, params object?[] args)
    {
        if (value is null)
            Fail(AssertionMessageUtil.NullFailureMessage(value, false), format, args);
    }

    /// <inheritdoc cref="IsNull(object?, string?, object?[])"/>
    public static void IsNotNull(object? value, object? e)
    {
        if (value is null)
            Fail(AssertionMessageUtil.NullFailureMessage(value, false), e);
    }

    public static void AreEqual<T>(T expected, T actual) => AreEqual(expected, actual, EqualityComparer<T>.Default);

    public static void AreEqual<T>(T expected, T actual, string? format, params object?[] args) =>
        AreEqual(expected, actual, EqualityComparer<T>.Default, format, args);

    public static void AreEqual<T>(T expected, T actual, object? e) => AreEqual(expected, actual, EqualityComparer<T>.Default, e);

    public static void AreEqual<T>(T expected, T actual, IEqualityComparer<T> comparer) => AreEqual(expected, actual, comparer, null);

    public static void AreEqual<T>(T expected, T actual, IEqualityComparer<T> comparer, string? format, params object?[] args)
    {
        if (!Same(expected, actual, comparer))
            Fail(AssertionMessageUtil.GetEqualityMessage(actual, expected, true), format, args);
    }

    public static void AreEqual<T>(T expected, T actual, IEqualityComparer<T> comparer, object? e)
    {
        if (!Same(expected, actual, comparer))
            Fail(AssertionMessageUtil.GetEqualityMessage(actual, expected, true), e);
    }

    public static void AreNotEqual<T>(T expected, T actual) => AreNotEqual(expected, actual, EqualityComparer<T>.Default);

    public static void AreNotEqual<T>(T expected, T actual, string? format, params object?[] args) =>
        AreNotEqual(expected, actual, EqualityComparer<T>.Default, format, args);

    public static void AreNotEqual<T>(T expected, T actual, object? e) => AreNotEqual(expected, actual, EqualityComparer<T>.Default, e);

    public static void AreNotEqual<T>(T expected, T actual, IEqualityComparer<T> comparer) => AreNotEqual(expected, actual, comparer, null);

    public static void AreNotEqual<T>(T expected, T actual, IEqualityComparer<T> comparer, string? format, params object?[] args)
    {
        if (Same(expected, actual, comparer))
            Fail(AssertionMessageUtil.GetEqualityMessage(actual, expected, false), format, args);
    }

    public static void AreNotEqual<T>(T expected, T actual, IEqualityComparer<T> comparer, object? e)
    {
        if (Same(expected, actual, comparer))
            Fail(AssertionMessageUtil.GetEqualityMessage(actual, expected, false), e);
    }

    private static bool Same<T>(T expected, T actual, IEqualityComparer<T> comparer) => expected is EngineObject || actual is EngineObject
        ? expected as EngineObject == actual as EngineObject
        : comparer.Equals(expected, actual);

    public static void AreApproximatelyEqual(float expected, float actual, float tolerance = FloatComparer.kEpsilon) =>
        AreApproximatelyEqual(expected, actual, tolerance, null);

    public static void AreApproximatelyEqual(float expected, float actual, string? format, params object?[] args) =>
        AreApproximatelyEqual(expected, actual, FloatComparer.kEpsilon, format, args);

    public static void AreApproximatelyEqual(float expected, float actual, object? e) =>
        AreApproximatelyEqual(expected, actual, FloatComparer.kEpsilon, e);

    public static void AreApproximatelyEqual(float expected, float actual, float tolerance, string? format, params object?[] args) =>
        AreEqual(expected, actual, new FloatComparer(tolerance), format, args);

    public static void AreApproximatelyEqual(float expected, float actual, float tolerance, object? e) =>
        AreEqual(expected, actual, new FloatComparer(tolerance), e);

    public static void AreNotApproximatelyEqual(float expected, float actual, float tolerance = FloatComparer.kEpsilon) =>
        AreNotApproximatelyEqual(expected, actual, tolerance, null);

    public static void AreNotApproximatelyEqual(float expected, float actual, string? format, params object?[] args) =>
        AreNotApproximatelyEqual(expected, actual, FloatComparer.kEpsilon, format, args);

    public static void AreNotApproximatelyEqual(float expected, float actual, object? e) =>
        AreNotApproximatelyEqual(expected, actual, FloatComparer.kEpsilon, e);

    public static void AreNotApproximatelyEqual(float expected, float actual, float tolerance, string? format, params object?[] args) =>
        AreNotEqual(expected, actual, new FloatComparer(tolerance), format, args);

    public static void AreNotApproximatelyEqual(float expected, float actual, float tolerance, object? e) =>
        AreNotEqual(expected, actual, new FloatComparer(tolerance), e);

    public static void Fail(string message, string? format, params object?[] args)
    {
        userMsgStringBuilder.Clear();
        if (args.Length == 0)
            userMsgStringBuilder.Append(format);
        else if (!string.IsNullOrEmpty(format))
            userMsgStringBuilder.AppendFormat(format, args);
        LogDisk(message, userMsgStringBuilder.ToString());
    }

    public static void Fail(string message, object? e) => LogDisk(message, e?.ToString() ?? "");

    public static void LogDisk(string message, string userMessage) => Log.Error("【Quarn Assert】{0} {1}", userMessage, message);

    public static void ThrowException(string message, string? userMessage) => throw new AssertionException(message, userMessage);

    /// <summary>Raises an error of the same type, which says what was checked as well.</summary>
    public static void ThrowException(string message, Exception e) =>
        throw (Exception)Activator.CreateInstance(e.GetType(), $"\n【Quarn Assert】{e}\n{message}", new Exception("<----"))!;
}
