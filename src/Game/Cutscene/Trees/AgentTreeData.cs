namespace Framework.AT.Runtime;

public interface IVariable
{
    EVariableType GetVariableType();
}

/// <summary>Where a value enters or leaves a node.</summary>
public struct NodePort
{
    /// <summary>Of the declared variable that holds the value.</summary>
    public short varGuid;
}

public abstract class BaseNode
{
    public short guid;
    public int type;
    public short[]? nextActions;

    public virtual bool IsTask() => false;

    public abstract NodePort[]? GetInports();

    public abstract NodePort[]? GetOutports();
}

/// <summary>The logic of a cutscene as it was written. All who play it share it.</summary>
public class AgentTreeData
{
    /// <param name="content">Null when the fields are filled already.</param>
    /// <returns>false for data that can't be read; it has been logged.</returns>
    public bool Deserialize(string? content) => true;

    public BaseNode? GetNode(short guid) => null;

    public IVariable? GetVariable(short guid) => null;

    /// <summary>Whether there is any logic.</summary>
    public bool IsValid() => false;
}
