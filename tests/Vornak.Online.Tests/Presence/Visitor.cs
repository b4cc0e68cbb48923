/*
 * Plays another player of the plaza by hand: it connects to a port of this machine, greets the
 * server and then sends whatever the test writes. Events wait until Listen polls them, so the
 * greeting too leaves only during a Listen after the connection stands. What arrives collects in
 * Heard, which nothing here empties. Stand builds a whole pose and sends it through Say, which
 * puts the kind in front.
 */
using System.Net;
using LiteNetLib;
using Vornak.Net;
using Vornak.Online;

namespace Vornak.Tests.Presence;

/// <summary>A guest of the plaza whom the test plays, as a client of the partner's game or of this one.</summary>
sealed class Visitor : IDisposable
{
    readonly EventBasedNetListener listener = new();
    readonly NetManager manager;
    readonly NetPeer server;

    /// <summary>All that came since the last look.</summary>
    public readonly List<byte[]> Heard = [];

    public Visitor(int port, string name)
    {
        // The bytes are copied out, as AutoRecycle takes the message back after the handler.
        listener.NetworkReceiveEvent += (_, message, _, _) => Heard.Add(message.GetRemainingBytes());
        manager = new(listener) { AutoRecycle = true };
        manager.Start();
        server = manager.Connect(new IPEndPoint(IPAddress.Loopback, port), QVPlazaLink.Keys[0]);
        // Subscribing after Connect misses nothing, because the event is raised only in
        // PollEvents.
        listener.PeerConnectedEvent += _ => Say(1, (ref m) =>
        {
            m.WriteInt32(9000);
            m.WriteBinaryString(name);
            m.WriteByte(2);
            m.WriteBinaryString("Test");
        });
    }

    public delegate void Message(ref PacketWriter message);

    public void Listen() => manager.PollEvents();

    public void Say(byte kind, Message write)
    {
        PacketWriter message = new(64);
        message.WriteByte(kind);
        write(ref message);
        server.Send(message.ToArray(), DeliveryMethod.ReliableOrdered);
    }

    /// <summary>As the partner's character stands still, every part of him.</summary>
    public void Stand(float x, float y, float size = 1)
    {
        QVXCPart[] parts = QVCrossplay.Manifest(QVCrossplay.GameYX)!.characters[0].parts;
        Say(3, (ref m) =>
        {
            m.WriteVector(new(x, y));
            m.WriteSingle(0);
            m.WriteVector(new(size));
            m.WriteByte((byte)parts.Length);
            foreach (QVXCPart part in parts)
            {
                m.WriteUInt32(part.hash);
                // Places and angles travel as hundredths and scales as thousandths, so a scale of
                // 1 becomes 1000. Each must fit 16 bits, and the cast drops the rest.
                foreach (float number in (ReadOnlySpan<float>)[part.restX * 100, part.restY * 100, part.restRot * 100, part.restScaleX * size * 1000, part.restScaleY * size * 1000]) m.WriteInt16((short)number);
                m.WriteByte(4);
                m.WriteInt16((short)part.sorting);
            }
        });
    }

    public void Dispose() => manager.Stop();
}
