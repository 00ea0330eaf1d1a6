using System;
using System.Collections.Generic;
using ORN.Modules.EventCollection.VO;

namespace ORN.Modules.EventCollection;

public interface ORNEventCollection
{
    ORNEventCollector EventCollector();
    ORNUnmanagedEventCollector UnmanagedEventCollector();
}

/// <summary>Takes the events that were named to it at first.</summary>
public interface ORNEventCollector
{
    /// <summary>Counts once.</summary>
    void Initialize(List<ORNPredefinedEvent>? predefinedEvents);
    void Push(string name, ORNEventValue value, ORNEventEscalation eventEscalation);
}

/// <summary>Takes any event.</summary>
public interface ORNUnmanagedEventCollector
{
    void Push(string name, ORNEventValue value, ORNEventImportance importance, ORNEventEscalation escalation);
}

/// <summary>Must be unlocked.</summary>
public interface ORNExperimentalEventCollection
{
    /// <exception cref="InvalidOperationException">It is locked.</exception>
    ORNLogCollector GetLogCollector();

    /// <inheritdoc cref="GetLogCollector"/>
    ORNUnmanagedEventCollector GetUnmanagedEventCollector();
    void Unlock(int password);
}

public interface ORNLogCollector
{
    void Debug(string message);
    void Info(string message);
    void Warn(string message);
    void Error(string message);
    void Fatal(string message);
}
