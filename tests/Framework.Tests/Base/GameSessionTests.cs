using System;
using System.Collections.Generic;
using Quarn.Runtime;
using Xunit;

namespace Brimhold.Framework.Tests.Base;

public sealed class GameSessionTests
{
    /// <summary>The last that came goes first, and all of them go, each time anew.</summary>
    [Fact]
    public void EverythingEndsAroundTheServices()
    {
        var ended = new List<string>();
        Action connection = () => ended.Add("connection"), labels = () => ended.Add("labels"), table = () => ended.Add("table");
        Action failing = () => throw new InvalidOperationException("no");
        GameSession.Ending += connection;
        GameSession.Ended += table;
        GameSession.Ended += failing;
        GameSession.Ended += labels;
        try
        {
            GameSession.End(() => ended.Add("services"));
            GameSession.End();
        }
        finally
        {
            GameSession.Ending -= connection;
            GameSession.Ended -= table;
            GameSession.Ended -= failing;
            GameSession.Ended -= labels;
        }
        Assert.Equal(["connection", "services", "labels", "table", "connection", "labels", "table"], ended);
    }
}
