using System;

namespace Quarn.Runtime.Assertions;

/// <summary>What <see cref="Assert.ThrowException(string, string)"/> raises. Failed checks are logged instead.</summary>
public class AssertionException(string message, string? userMessage) : Exception(message)
{
    private readonly string? m_UserMessage = userMessage;

    public override string Message => $"\uFFFD\uFFFDQuarn Assert\uFFFD\uFFFD {m_UserMessage}\n{base.Message}";
}

/// <summary>Words the messages of failed checks.</summary>
public static class AssertionMessageUtil
{
    private const string k_AssertionFailed = "Assertion failure.";
    private const string k_Expected = "Expected:";

    public static string GetMessage(string failureMessage) => $"{k_AssertionFailed} {failureMessage}";

    public static string GetMessage(string failureMessage, string expected) =>
        GetMessage($"{failureMessage}{Environment.NewLine}{k_Expected} {expected}");

    public static string GetEqualityMessage(object? actual, object? expected, bool expectEqual) => GetMessage(
        $"Values are {(expectEqual ? "not " : "")}equal.",
        $"{actual} {(expectEqual ? "==" : "!=")} {expected}");

    public static string NullFailureMessage(object? value, bool expectNull) => GetMessage(
        $"Value was {(expectNull ? "not " : "")}Null",
        $"Value was {(expectNull ? "" : "not ")}Null");

    public static string BooleanFailureMessage(bool expected) => GetMessage($"Value was {!expected}", expected.ToString());
}
