using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Actors;
using Velmoor.Game.Heroes;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Gear.Stats;

/// <summary>One number of the leader. It counts to a new value with a punch, green when it has risen and red when it has fallen.</summary>
public abstract class HeroValueViewBase : Component
{
    private const float CountDuration = 0.15f;
    private const float PunchScaleAmount = 0.2f;
    private const float PunchScaleDuration = 0.3f;

    private string? _color;

    public required Label ValueText { get; init; }
    public SceneObject? ImproveArrow { get; init; }
    public SceneObject? DisproveArrow { get; init; }
    public int DecimalCount { get; init; }

    protected float CurrentValue { get; private set; }

    protected override void OnActivated() => Show(CalculateValue());

    protected override void OnDeactivated()
    {
        Tween.KillAll(this);
        Tween.CompleteAll(ValueText.Transform);
    }

    /// <summary>Reads the value anew.</summary>
    public void UpdateDPS()
    {
        var newValue = CalculateValue();
        Tween.KillAll(this); // also when it is back where the count began
        if (newValue == CurrentValue)
            return;

        var isBetter = newValue > CurrentValue;
        _color = isBetter ? TextColors.Gain : TextColors.Missing;
        ImproveArrow?.Active = isBetter;
        DisproveArrow?.Active = !isBetter;
        Tween.Value(CurrentValue, newValue, CountDuration, Show).With(Ease.OutQuad).Unscaled().On(this);
        Tween.CompleteAll(ValueText.Transform);
        ValueText.Transform.PunchScale(new Vector3(PunchScaleAmount), PunchScaleDuration, swings: 1, elasticity: 0.5f).Unscaled();
    }

    protected static float GetLeaderStat(string tag) => (PartyManager.Instance?.LeaderHeroPlayer).OwnStat(tag);

    protected abstract float CalculateValue();

    protected virtual void SetValueText()
    {
        var text = CurrentValue.ToString($"N{DecimalCount}");
        ValueText.Text = _color is null ? text : text.ColorChange(_color);
    }

    protected void Show(float value)
    {
        CurrentValue = value;
        SetValueText();
    }
}

/// <summary>Shows one stat of the leader.</summary>
public sealed class HeroValueView_StatTag : HeroValueViewBase
{
    public required string StatTag { get; init; }

    /// <summary>What one point of the stat is shown as.</summary>
    public float Unit { get; init; } = 1f;

    protected override float CalculateValue() => GetLeaderStat(StatTag) * Unit;
}
