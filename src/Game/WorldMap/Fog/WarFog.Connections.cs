using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

// Which fog the player can reach: that which touches the land explored from the map's middle.
public partial class WarFog
{
    private readonly Stack<int> _loopStack = [];

    /// <summary>For each tile, see <see cref="WarFogDefine"/>; null until it is first asked for.</summary>
    private short[]? _connectionData;

    internal bool HasConnections => _connectionData != null;

    /// <summary>Finds the open land around a tile, and the fog at its edge.</summary>
    /// <param name="clear">Forget what was found before; else the land grows.</param>
    public void BuildConnections(int x, int y, bool clear = true)
    {
        _connectionData ??= new short[_nMapSize * _nMapSize];
        if (clear)
            Array.Clear(_connectionData);
        if (_loopStack.Count > 0)
            EngineLog.Error("LoopStack must empty!");
        Push(x, y);
        while (_loopStack.TryPop(out var id))
        {
            int tileX = id / _nMapSize, tileY = id % _nMapSize;
            if (!FindConnection(tileX, tileY))
                continue;
            Push(tileX - 1, tileY);
            Push(tileX + 1, tileY);
            Push(tileX, tileY - 1);
            Push(tileX, tileY + 1);
        }
    }

    /// <summary>Whether the player can open the block of tiles in which this one lies.</summary>
    /// <param name="bIsJumpHasFog">Look at the block even if the tile itself is open.</param>
    /// <returns>0 no, 1 nothing to open, 2 yes</returns>
    public short CanExploreTile(int x, int y, bool bIsJumpHasFog = false)
    {
        if (_connectionData == null || (!bIsJumpHasFog && !HasFogAt(x, y)))
            return WarFogDefine.ConnectionOpen;
        int left = x / GroupSize * GroupSize, low = y / GroupSize * GroupSize;
        for (var tileX = left; tileX < left + GroupSize; tileX++)
        {
            for (var tileY = low; tileY < low + GroupSize; tileY++)
            {
                if (GetConnection(tileX, tileY) == WarFogDefine.ConnectionClose)
                    return WarFogDefine.ConnectionClose;
            }
        }
        return WarFogDefine.NotConnection;
    }

    /// <returns>see <see cref="WarFogDefine"/>; 0 outside the map</returns>
    public short GetConnection(int x, int y) => IsInside(x, y) ? _connectionData![Tile2Id(x, y)] : WarFogDefine.NotConnection;

    private void Push(int x, int y)
    {
        if (IsInside(x, y))
            _loopStack.Push(Tile2Id(x, y));
    }

    private bool FindConnection(int x, int y)
    {
        ref var state = ref _connectionData![Tile2Id(x, y)];
        if (state != WarFogDefine.NotConnection)
            return false;
        var fog = HasFogAt(x, y);
        state = fog ? WarFogDefine.ConnectionClose : WarFogDefine.ConnectionOpen;
        return !fog;
    }
}
