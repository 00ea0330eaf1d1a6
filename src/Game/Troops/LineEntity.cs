using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Hud;
using Quarn.Base;

namespace Brimhold.Game.Troops;

/// <summary>
/// The dashed line of a march: from a troop to where it goes, or along the path that the player chooses for it. The dashes stand still on
/// the ground while the troop walks along them.
/// </summary>
public class LineEntity : IClear
{
    /// <summary>A line that the renderer draws, and the picture that it was made with.</summary>
    private readonly record struct Piece(int Id, int SpriteId);

    public const float LineDeltaDic = HUDLineRender.SelectedPiece, LineDelta2Dic = HUDLineRender.UsualPiece;

    private const float NoWalkEndAplah = 1;
    private const float SmallestRest = 0.001f, SmallestWay = 1e-5f;

    /// <summary>Of the piece before the dashes, which is as long as is left for it.</summary>
    private const int FollowKey = 0;

    /// <summary>The dashes from the troop on, or by the number of the path's point where they end.</summary>
    private readonly Dictionary<int, Piece> _lineVerDict = [];

    /// <summary>The path's points, each with the number of dashes that lead to it.</summary>
    private readonly List<(Vector3 Place, int Dashes)> _pathList = [];

    private Piece followWalkLine;
    private bool _bFollow;
    private Vector3 _currentPos, _endPos;
    private int _spriteId, _selectSpriteId;

    /// <summary>When its pieces were drawn, see <see cref="HUDLineRender.LeaveCount"/>.</summary>
    private int drawnIn;

    private static HUDLineRender Lines => HUDLineRender.Instance;

    /// <summary>Draws nothing yet.</summary>
    public void BeginMarchLine(Vector3 begin, Vector3 end, int spriteId, int selectSpriteId) =>
        (_currentPos, _endPos, _spriteId, _selectSpriteId) = (begin, end, spriteId, selectSpriteId);

    /// <param name="bFollow">From the troop to its target; else along the chosen path.</param>
    public void ShowTroopLine(bool bFollow)
    {
        if (bFollow != _bFollow)
            RemovePieces();
        _bFollow = bFollow;
        if (bFollow)
            DrawFollowLine();
        else
            DrawPath(true);
    }

    public void SetSelectMarchPath(Vector3 vec)
    {
        var way = _pathList.Count > 0 ? (vec - _pathList[^1].Place).Length : 0;
        _pathList.Add((vec, way > LineDeltaDic - SmallestRest ? (int)MathF.Floor(way / LineDeltaDic + 0.1f) : 0));
    }

    public void ShowTroopLineForGoOut() => DrawPath(false);

    public void RefreshLineColor(int spriteId, int selectSpriteId)
    {
        (_spriteId, _selectSpriteId) = (spriteId, selectSpriteId);
        RemovePieces();
        ShowTroopLine(_bFollow);
    }

    /// <summary>Does nothing; scripts may still call it.</summary>
    public void UpdatePos(Vector3 currentPos)
    {
    }

    public void Clear()
    {
        RemovePieces();
        _pathList.Clear();
        (_bFollow, _currentPos, _endPos, _spriteId, _selectSpriteId) = (true, Vector3.Zero, Vector3.Zero, 0, 0);
    }

    /// <summary>The dashes are laid from the target on, and what is left over goes to the piece at the troop.</summary>
    private void DrawFollowLine()
    {
        var way = _endPos - _currentPos;
        var length = way.Length;
        var units = length / LineDelta2Dic;
        var dashes = (int)MathF.Floor(units);
        var first = units - dashes;
        if (first < SmallestRest)
            (dashes, first) = (dashes - 1, 1);
        var direction = length > SmallestWay ? way / length : Vector3.Zero;
        var firstEnd = _currentPos + direction with { y = 0 } * (first * LineDelta2Dic);
        DrawSliced(_currentPos, firstEnd, _spriteId);
        if (dashes > 0)
            DrawDashes(FollowKey, firstEnd, _endPos, dashes, _spriteId, false);
        else if (_lineVerDict.Remove(FollowKey, out var piece))
            Lines.RemoveLine(piece.Id);
    }

    /// <param name="endsAtPoint">Whether the last dashes are followed by a piece that ends where the path does.</param>
    private void DrawPath(bool endsAtPoint)
    {
        for (var i = 1; i < _pathList.Count; i++)
        {
            var begin = _pathList[i - 1].Place;
            var (end, dashes) = _pathList[i];
            if (endsAtPoint && i == _pathList.Count - 1 && dashes > 0)
            {
                var middle = begin + (end - begin).Normalized * (dashes * LineDeltaDic);
                DrawSliced(middle, end, _selectSpriteId);
                end = middle;
            }
            DrawDashes(i, begin, end, dashes, _selectSpriteId, true);
        }
    }

    private void DrawDashes(int key, Vector3 begin, Vector3 end, int count, int spriteId, bool isPath)
    {
        ForgetLostPieces();
        if (_lineVerDict.TryGetValue(key, out var piece) && piece.Id != 0 && piece.SpriteId == spriteId)
        {
            Lines.UpdateLine(piece.Id, begin, end, count, NoWalkEndAplah);
            return;
        }
        Lines.RemoveLine(piece.Id);
        _lineVerDict[key] = new Piece(Lines.AddLine(begin, end, count, spriteId, NoWalkEndAplah, isPath, false), spriteId);
    }

    private void DrawSliced(Vector3 begin, Vector3 end, int spriteId)
    {
        ForgetLostPieces();
        if (followWalkLine.Id != 0 && followWalkLine.SpriteId == spriteId)
        {
            Lines.UpdateSlicedLine(followWalkLine.Id, begin, end);
            return;
        }
        Lines.RemoveLine(followWalkLine.Id);
        followWalkLine = new Piece(Lines.AddSlicedLine(begin, end, spriteId), spriteId);
    }

    private void RemovePieces()
    {
        ForgetLostPieces();
        foreach (var piece in _lineVerDict.Values)
            Lines.RemoveLine(piece.Id);
        Lines.RemoveLine(followWalkLine.Id);
        _lineVerDict.Clear();
        followWalkLine = default;
    }

    /// <summary>The renderer drops all lines when its scene is left. Their numbers may then belong to others.</summary>
    private void ForgetLostPieces()
    {
        if (drawnIn == Lines.LeaveCount)
            return;
        drawnIn = Lines.LeaveCount;
        _lineVerDict.Clear();
        followWalkLine = default;
    }
}
