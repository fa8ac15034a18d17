using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Gear.Stats;

/// <summary>One figure of a hero. It counts to a new value with a punch, green when it has risen and red when it has fallen.</summary>
public abstract class HeroValueViewBase : Component
{
    private const float CountDuration = 0.15f;
    private const float PunchScaleAmount = 0.2f;
    private const float PunchScaleDuration = 0.3f;

    private StatsSnapshot _stats;
    private StatsSnapshot _statsBeforeCount;
    private Tween? _count;

    public required HeroFigure Figure { get; init; }
    public required Label ValueText { get; init; }
    public SceneObject? ImproveArrow { get; init; }
    public SceneObject? DisproveArrow { get; init; }

    /// <summary>Null for the leader.</summary>
    public int? HeroID { get; private set; }

    /// <summary>As the player reads it, without colour.</summary>
    protected string Value => Figure.Format(_stats);

    /// <summary>Null while the value is what it was.</summary>
    protected string? ChangeColor { get; private set; }

    protected override void OnActivated() => RefreshView();

    protected override void OnDeactivated()
    {
        Tween.KillAll(this);
        Tween.CompleteAll(ValueText.Transform);
    }

    /// <summary>Shows somebody's value at once. It is nobody's gain or loss.</summary>
    public void ShowHero(int heroID)
    {
        (HeroID, ChangeColor) = (heroID, null);
        ImproveArrow?.Active = false;
        DisproveArrow?.Active = false;
        _count?.Kill();
        RefreshView();
    }

    /// <summary>Reads the value anew and shows it at once.</summary>
    public void RefreshView() => Show(ReadStats());

    /// <summary>Reads the value anew.</summary>
    public void UpdateDPS()
    {
        if (_count is not { IsActive: true })
            _statsBeforeCount = _stats; // a swap comes as two changes: what he takes off, and what he puts on
        var (shown, now) = (_stats, ReadStats());
        var change = Figure.Change(_statsBeforeCount, now);
        ChangeColor = change > 0f ? TextColors.Gain : change < 0f ? TextColors.Missing : null;
        ImproveArrow?.Active = change > 0f;
        DisproveArrow?.Active = change < 0f;
        _count?.Kill();
        if (change == 0f)
        {
            Show(now);
            return;
        }

        _count = Tween.Value(0f, 1f, CountDuration, part => Show(shown.Towards(now, part))).With(Ease.OutQuad).Unscaled().On(this);
        Tween.CompleteAll(ValueText.Transform);
        ValueText.Transform.PunchScale(new Vector3(PunchScaleAmount), PunchScaleDuration, swings: 1, elasticity: 0.5f).Unscaled();
    }

    protected abstract void SetValueText();

    private StatsSnapshot ReadStats() => StatsSnapshot.Of(HeroID ?? PartySaveData.LeaderID);

    private void Show(StatsSnapshot stats)
    {
        _stats = stats;
        SetValueText();
    }
}

/// <summary>The figure alone, for a tile that names it.</summary>
public sealed class HeroValueView_StatTag : HeroValueViewBase
{
    protected override void SetValueText() => ValueText.Text = ChangeColor is null ? Value : Value.ColorChange(ChangeColor);
}
