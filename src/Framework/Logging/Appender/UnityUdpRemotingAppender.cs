/*
 * Copies an event into a LoggingData, has LoggingDataEncoder turn that into bytes and sends them
 * through the inherited client; a failure is reported to the engine's console and does not reach
 * the code that logged.
 */
using System;
using Brimhold.Engine;
using log4net.Appender;
using log4net.Core;

namespace Quarn.Runtime.Logging.Appender;

/// <summary>Sends each event as one datagram to a remote viewer.</summary>
[HiddenFromScripts]
public class UnityUdpRemotingAppender : UdpAppender
{
    /// <summary>
    /// Parts that the event works out before its data is copied; without their flags the encoder
    /// could find them empty.
    /// </summary>
    private const FixFlags Parts = FixFlags.Message | FixFlags.ThreadName | FixFlags.LocationInfo | FixFlags.UserName
        | FixFlags.Domain | FixFlags.Identity | FixFlags.Exception;

    protected override bool RequiresLayout => false;

    protected override void Append(LoggingEvent loggingEvent)
    {
        try
        {
            var datagram = LoggingDataEncoder.EncodeToFit(new LoggingData(loggingEvent.GetLoggingEventData(Parts)));
            Client!.Send(datagram, datagram.Length, RemoteEndPoint);
        }
        catch (Exception e)
        {
            EngineLog.Error($"Unable to send logging event to remote host {RemoteAddress} on port {RemotePort}.Error:{e}");
        }
    }
}
